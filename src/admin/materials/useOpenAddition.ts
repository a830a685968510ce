import { useContext, useEffect, useRef, useState } from 'react';
import { DraftStoreContext } from '../../editing/forms/DraftStoreContext.ts';
import type { FormState } from '../../editing/forms/useVersionedForm.ts';

/**
 * Whether a form to add something is open: at once where its user was turned out while he typed. What he has closed stays
 * in it only as long as the page.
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
