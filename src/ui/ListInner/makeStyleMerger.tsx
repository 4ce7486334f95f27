import { Component, type ComponentType } from 'react';
import { Animated, Image, type StyleProp } from 'react-native';

type AnyStyle = StyleProp<object>;

interface MergerProps {
  readonly styleBase?: AnyStyle;
  readonly style?: AnyStyle;
  readonly styleExtra?: AnyStyle;
  /** Drawn in place of the base component. */
  // biome-ignore lint/suspicious/noExplicitAny: whatever takes the remaining properties
  readonly comp?: ComponentType<any> | null;
  readonly referenceHandler?: ((instance: unknown) => void) | null;
}

/**
 * Wraps a component so that it takes three styles as one list, and the very same list until one of them changes: a
 * picture or an animated view is then not restyled at each drawing.
 */
export function makeStyleMerger<P extends object>(Base: ComponentType<P>) {
  return class StyleMerger extends Component<Omit<P, keyof MergerProps> & MergerProps> {
    static isMultiStyler = true;
    static defaultProps = { styleBase: null, style: null, styleExtra: null, comp: null, referenceHandler: null };

    parts: readonly AnyStyle[] = [];
    merged: readonly AnyStyle[] = [];

    override render() {
      const { styleBase, style, styleExtra, comp, referenceHandler, ...props } = this.props;
      const parts = [styleBase, style, styleExtra];
      if (parts.some((part, index) => part !== this.parts[index]) || this.parts.length === 0) {
        this.parts = parts;
        this.merged = parts.filter(Boolean);
      }
      const Drawn = (comp ?? Base) as ComponentType<Record<string, unknown>>;
      const reference = referenceHandler ? { ref: referenceHandler, onRef: referenceHandler } : undefined;
      return <Drawn {...props} {...reference} style={this.merged} />;
    }
  };
}

export const StyleMergingAnimatedView = makeStyleMerger(Animated.View);
export const StyleMergingImage = makeStyleMerger(Image);
