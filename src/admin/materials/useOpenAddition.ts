import { useContext, useEffect, useRef, useState } from 'react';
import { DraftStoreContext } from '../../editing/forms/DraftStoreContext.ts';
import type { FormState } from '../../editing/forms/useVersionedForm.ts';

/**
 * Whether the form for a new entry is open. Starts open if there is unsaved input, as after a session that ended
 * while the user was typing. When the user leaves the page, the input of a closed form is discarded.
 */
export function useOpenAddition({ key, isEdited }: Pick<FormState, 'key' | 'isEdited'>) {
  const drafts = useContext(DraftStoreContext);
  const [isOpen, setIsOpen] = useState(isEdited);
  const isInUse = useRef(false);
  isInUse.current = isOpen && isEdited;

  useEffect(
    () => () => {
      if (!drafts || isInUse.current) return;
      for (const name of [...drafts.store.keys()].filter((one) => one.startsWith(key)))
        drafts.store.delete(name);
      drafts.dirty.delete(key);
    },
    [drafts, key],
  );
  return [isOpen, setIsOpen] as const;
}
