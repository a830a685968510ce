import { type ComponentType, useEffect, useState } from 'react';
import { LoadingIndicator } from './LoadingIndicator.tsx';

interface Attempt<Props> {
  readonly Screen?: ComponentType<Props> | undefined;
  readonly failure?: unknown;
}

export interface FallbackProps<Props> {
  /** The props for the screen. */
  readonly screen: Props;
  readonly hasFailed: boolean;
  readonly onRetry: () => void;
}

/**
 * Loads the module of a screen when it is first shown, or earlier through `load`. If that fails, the error boundary
 * around the screen shows the error, and opening the screen again retries. For a part of a screen, pass a `StandIn`
 * that shows the failure itself, so that the rest stays usable.
 */
export function onDemand<Props extends object>(
  fetchScreen: () => Promise<ComponentType<Props>>,
  StandIn?: ComponentType<FallbackProps<Props>>,
) {
  let loaded: ComponentType<Props> | undefined;

  async function load(): Promise<void> {
    loaded ??= await fetchScreen();
  }

  function OnDemand(props: Props) {
    const [{ Screen, failure }, setAttempt] = useState<Attempt<Props>>({ Screen: loaded });
    const hasFailed = failure !== undefined;
    useEffect(() => {
      if (Screen || hasFailed) return;
      load().then(
        () => setAttempt({ Screen: loaded }),
        (reason) => setAttempt({ failure: reason }),
      );
    }, [Screen, hasFailed]);
    if (Screen) return <Screen {...props} />;
    if (StandIn) return <StandIn screen={props} hasFailed={hasFailed} onRetry={() => setAttempt({})} />;
    if (hasFailed) throw failure;
    return <LoadingIndicator />;
  }

  return Object.assign(OnDemand, { load });
}
