import { type ReactNode, useContext, useLayoutEffect, useMemo, useRef } from 'react';
import { DraftStoreContext } from '../../editing/forms/DraftStoreContext.ts';
import { InputScopeContext } from './InputScopeContext.ts';

interface Props {
  readonly sessionId: string;
  readonly children: ReactNode;
}

/** Has what is typed below it belong to one import, and wait there for its user when his session ends by itself. */
export function ImportInputScope({ sessionId, children }: Props) {
  const drafts = useContext(DraftStoreContext);
  const prefix = `import:${sessionId}:`;
  const isLeaving = useRef(false);
  const scope = useMemo(() => ({ prefix, isLeaving }), [prefix]);

  // Of what leaves the screen together, the outermost hears of it first.
  useLayoutEffect(() => {
    isLeaving.current = false;
    return () => {
      isLeaving.current = true;
      const isOwn = (key: string) => key.startsWith(prefix);
      const holdsInput = [...(drafts?.dirty ?? [])].some(([key, isDirty]) => isDirty && isOwn(key));
      // Whoever comes back with nothing typed begins at the beginning.
      if (!holdsInput)
        for (const key of [...(drafts?.store.keys() ?? [])].filter(isOwn)) drafts?.store.delete(key);
    };
  }, [drafts, prefix]);

  return <InputScopeContext value={scope}>{children}</InputScopeContext>;
}
