import { Component, type ReactNode, type Ref, type RefObject, useImperativeHandle, useRef } from 'react';
import {
  type FlatListProps,
  type NativeScrollEvent,
  type NativeSyntheticEvent,
  ScrollView,
  type ScrollViewProps,
} from 'react-native';

/** Lets a drawn row be found by its key. */
export const rowMark = (key: string) => ({ dataSet: { row: key } }) as object;

/** What a list hands on to the view that scrolls it. */
type ListProps = Pick<FlatListProps<unknown>, 'data' | 'keyExtractor' | 'getItemLayout' | 'onScroll'>;

/** A browser keeps the place by itself only below the top, among rows that stay drawn, and not every browser does. */
export function ScrollViewOfKeptPlace({ ref, ...props }: ScrollViewProps & { readonly ref?: Ref<ScrollView> }) {
  const scrollView = useRef<ScrollView>(null);
  useImperativeHandle(ref, () => scrollView.current as ScrollView);
  return (
    <KeptPlace list={props as ListProps} scroller={scrollView as RefObject<unknown> as RefObject<HTMLElement | null>}>
      <ScrollView {...props} ref={scrollView} />
    </KeptPlace>
  );
}

interface Props {
  readonly list: ListProps;
  readonly scroller: RefObject<HTMLElement | null>;
  readonly children: ReactNode;
}

interface Place {
  readonly key: string;
  /** How far below the upper edge of the list. */
  readonly y: number;
}

class KeptPlace extends Component<Props> {
  /**
   * The row that stays where it is until the reader scrolls on: the rows above it are drawn one by one, each higher or
   * lower than it was reckoned.
   */
  private held: { readonly place: Place; readonly scrollTop: number } | undefined;

  override getSnapshotBeforeUpdate({ list }: Props): readonly Place[] {
    const { current: scroller } = this.props.scroller;
    if (!scroller) return [];
    if (list.data !== this.props.list.data) return scroller.scrollTop > 0 ? placesInSight(scroller) : [];
    return this.held && Math.abs(this.held.scrollTop - scroller.scrollTop) < 1 ? [this.held.place] : [];
  }

  override componentDidUpdate(_before: Props, _state: unknown, places: readonly Place[]): void {
    const { current: scroller } = this.props.scroller;
    const place =
      scroller && (places.find((each) => moveTo(scroller, each)) ?? places.find((each) => this.jumpTo(each)));
    this.held = place ? { place, scrollTop: scroller.scrollTop } : undefined;
  }

  /** To a row that isn't drawn yet; false where it is no longer in the list. */
  private jumpTo({ key, y }: Place): boolean {
    const { data, keyExtractor, getItemLayout, onScroll } = this.props.list;
    const { current: scroller } = this.props.scroller;
    const index = Array.from(data ?? []).findIndex((item, at) => keyExtractor?.(item, at) === key);
    if (index < 0 || !getItemLayout || !scroller) return false;
    scroller.scrollTop = getItemLayout(data, index).offset - y;
    // Told at once, the list draws the rows there before anybody sees the gap.
    onScroll?.(scrollEventOf(scroller));
    return true;
  }

  override render(): ReactNode {
    return this.props.children;
  }
}

function placesInSight(scroller: HTMLElement): readonly Place[] {
  const { top, bottom } = scroller.getBoundingClientRect();
  return [...scroller.querySelectorAll<HTMLElement>('[data-row]')].flatMap((row) => {
    const place = row.getBoundingClientRect();
    return place.bottom > top && place.top < bottom ? { key: row.dataset.row ?? '', y: place.top - top } : [];
  });
}

/** False where the row isn't drawn. */
function moveTo(scroller: HTMLElement, { key, y }: Place): boolean {
  const row = scroller.querySelector(`[data-row="${CSS.escape(key)}"]`);
  if (!row) return false;
  scroller.scrollTop += row.getBoundingClientRect().top - scroller.getBoundingClientRect().top - y;
  return true;
}

const scrollEventOf = (scroller: HTMLElement) =>
  ({
    timeStamp: Date.now(), // as those that the view itself tells
    nativeEvent: {
      contentOffset: { x: 0, y: scroller.scrollTop },
      contentSize: { width: scroller.scrollWidth, height: scroller.scrollHeight },
      layoutMeasurement: { width: scroller.offsetWidth, height: scroller.offsetHeight },
    },
  }) as NativeSyntheticEvent<NativeScrollEvent>;
