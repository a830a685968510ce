import { type ReactNode, useContext, useLayoutEffect, useMemo, useRef } from 'react';
import { DraftStoreContext } from '../../editing/forms/DraftStoreContext.ts';
import { InputScopeContext } from './InputScopeContext.ts';

interface Props {
  readonly sessionId: string;
  readonly children: ReactNode;
}

/** Ties the input of all forms below to one import. Unsaved input is kept for its user if the sign-in expires. */
export function ImportInputScope({ sessionId, children }: Props) {
  const drafts = useContext(DraftStoreContext);
  const prefix = `import:${sessionId}:`;
  const isLeaving = useRef(false);
  const scope = useMemo(() => ({ prefix, isLeaving }), [prefix]);

  // React cleans up parents before their children, so `isLeaving` is set before any form below is cleaned up.
  useLayoutEffect(() => {
    isLeaving.current = false;
    return () => {
      isLeaving.current = true;
      const isOwn = (key: string) => key.startsWith(prefix);
      const holdsInput = [...(drafts?.dirty ?? [])].some(([key, isDirty]) => isDirty && isOwn(key));
      // Without unsaved input, the next visit starts afresh instead of reopening what was open.
      if (!holdsInput)
        for (const key of [...(drafts?.store.keys() ?? [])].filter(isOwn)) drafts?.store.delete(key);
    };
  }, [drafts, prefix]);

  return <InputScopeContext value={scope}>{children}</InputScopeContext>;
}
