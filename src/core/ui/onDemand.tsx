import { type ComponentType, useEffect, useState } from 'react';
import { LoadingIndicator } from './LoadingIndicator.tsx';

interface Attempt<Props> {
  readonly Screen?: ComponentType<Props> | undefined;
  readonly failure?: unknown;
}

/**
 * A screen whose module is fetched when it is first shown, or before by `load`. A module that can't be had reaches the
 * boundary around the screen; whoever opens the screen again tries again.
 */
export function onDemand<Props extends object>(fetchScreen: () => Promise<ComponentType<Props>>) {
  let loaded: ComponentType<Props> | undefined;

  async function load(): Promise<void> {
    loaded ??= await fetchScreen();
  }

  // biome-ignore lint/correctness/noComponentHookFactories: made once for each module, never while drawing
  function OnDemand(props: Props) {
    const [{ Screen, failure }, setAttempt] = useState<Attempt<Props>>({ Screen: loaded });
    useEffect(() => {
      if (Screen) return;
      load().then(
        () => setAttempt({ Screen: loaded }),
        (reason) => setAttempt({ failure: reason }),
      );
    }, [Screen]);
    if (failure !== undefined) throw failure;
    return Screen ? <Screen {...props} /> : <LoadingIndicator />;
  }

  return Object.assign(OnDemand, { load });
}
