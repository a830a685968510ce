import { type ComponentType, useEffect, useState } from 'react';
import { LoadingIndicator } from './LoadingIndicator.tsx';

interface Attempt<Props> {
  readonly Screen?: ComponentType<Props> | undefined;
  readonly failure?: unknown;
}

export interface FallbackProps<Props> {
  /** What the screen is to get. */
  readonly screen: Props;
  readonly hasFailed: boolean;
  readonly onRetry: () => void;
}

/**
 * A screen whose module is fetched when it is first shown, or before by `load`. A module that can't be had reaches the
 * boundary around the screen; whoever opens the screen again tries again. A part of a screen has a stand-in instead, so that
 * the rest stays in use.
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
