import { Children, Component, type ErrorInfo, type ReactNode } from 'react';
import { Text } from 'react-native';
import { ErrorTracker } from '@/core/errorTracker/ErrorTracker';

interface Props {
  readonly children?: ReactNode;
}

interface State {
  readonly hasError: boolean;
  readonly reason?: string;
}

/**
 * Keeps a failure to draw to the part that it wraps: the failure is reported and nothing is shown in its place. Only
 * while the app is being written its place says what went wrong.
 */
export class ErrorBoundary extends Component<Props, State> {
  override state: State = { hasError: false };

  static getDerivedStateFromError(error: unknown): State {
    return { hasError: true, reason: String(error) };
  }

  override componentDidCatch(error: Error, { componentStack }: ErrorInfo) {
    ErrorTracker.logError(error, { boundary: true, ...(componentStack && { componentStack }) });
  }

  override render() {
    if (!this.state.hasError) return this.props.children;
    return __DEV__ ? <Text style={{ color: 'red', padding: 24 }}>{this.state.reason}</Text> : null;
  }
}

/** The parts of a page, each by itself: one that cannot be drawn costs no other. */
export const SeparateParts = ({ children }: Props) =>
  Children.map(children, (part) => part && <ErrorBoundary>{part}</ErrorBoundary>);
