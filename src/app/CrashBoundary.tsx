import { Component, type ReactNode } from 'react';
import { CrashNotice } from './CrashNotice.tsx';

interface Props {
  /** A new address clears the error, so that the next screen can be shown. */
  readonly address: string;
  readonly children: ReactNode;
}

interface State {
  readonly address: string;
  readonly hasCrashed: boolean;
}

/** Shows a notice in place of a screen that fails to render, so that the frame around it stays usable. */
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
