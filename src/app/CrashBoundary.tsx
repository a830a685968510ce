import { Component, type ReactNode } from 'react';
import { CrashNotice } from './CrashNotice.tsx';

interface Props {
  /** A new one gives the screens another chance. */
  readonly address: string;
  readonly children: ReactNode;
}

interface State {
  readonly address: string;
  readonly hasCrashed: boolean;
}

/** Keeps a screen that can't be drawn from taking the frame with it. */
export class CrashBoundary extends Component<Props, State> {
  override state: State = { address: this.props.address, hasCrashed: false };

  static getDerivedStateFromError(): Partial<State> {
    return { hasCrashed: true };
  }

  static getDerivedStateFromProps({ address }: Props, state: State): State | null {
    return address === state.address ? null : { address, hasCrashed: false };
  }

  override render() {
    return this.state.hasCrashed ? <CrashNotice /> : this.props.children;
  }
}
