import { type ReactNode, useContext, useLayoutEffect, useMemo } from 'react';
import { type DraftStore, DraftStoreContext } from '../../editing/forms/DraftStoreContext.ts';
import { InputScopeContext } from './InputScopeContext.ts';

interface Props {
  readonly sessionId: string;
  readonly children: ReactNode;
}

/** Ties the input of all forms below to one import. Unsaved input is kept for its user if the sign-in expires. */
export function ImportInputScope({ sessionId, children }: Props) {
  const drafts = useContext(DraftStoreContext);
  const prefix = `import:${sessionId}:`;
  const scope = useMemo(() => beginVisit(drafts, prefix), [drafts, prefix]);

  // React cleans up parents before their children, so `isLeaving` is set before any form below is cleaned up.
  useLayoutEffect(() => {
    scope.isLeaving.current = false;
    return () => {
      scope.isLeaving.current = true;
    };
  }, [scope]);

  return <InputScopeContext value={scope}>{children}</InputScopeContext>;
}

function beginVisit(drafts: DraftStore | null, prefix: string) {
  const isOwn = (key: string) => key.startsWith(prefix);
  const holdsInput = [...(drafts?.dirty ?? [])].some(([key, isDirty]) => isDirty && isOwn(key));
  // Without unsaved input, the visit starts afresh instead of reopening what was open the last time.
  if (!holdsInput) {
    for (const key of [...(drafts?.store.keys() ?? [])].filter(isOwn)) drafts?.store.delete(key);
  }
  return { prefix, isLeaving: { current: false } };
}
