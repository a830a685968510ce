import { useContext, useState } from 'react';
import { useDirtyFlag } from '../core/ui/useDirtyFlag.ts';
import { LeaveGuardContext } from '../editing/LeaveGuardContext.ts';
import type { PhotoSelection, PhotoWork } from './photoRequest.ts';

/** A photo that is being made. */
export interface Draft {
  readonly key: string;
  /** The work beside which it was begun; none when it was begun by the section's own button. */
  readonly work?: PhotoWork;
  readonly selection?: PhotoSelection;
}

/** The one photo that a section is making. While it holds a picture, nothing takes its place unasked. */
export function usePhotoDraft() {
  const { askBefore } = useContext(LeaveGuardContext);
  const [draft, setDraft] = useState<Draft>();
  const holdsPicture = draft?.selection !== undefined;
  useDirtyFlag(`photo/${draft?.key ?? 'none'}`, holdsPicture);

  return {
    draft,
    /** Puts another draft, or none, in the place of this one. */
    replace(next: Draft | undefined, andThen = () => {}) {
      const step = () => {
        setDraft(next);
        andThen();
      };
      if (holdsPicture) askBefore(step);
      else step();
    },
    select(selection: PhotoSelection) {
      setDraft((current) => current && { ...current, selection });
    },
    /** A save that took its time must not close the draft that was begun since. */
    end(key: string) {
      setDraft((current) => (current?.key === key ? undefined : current));
    },
    drop: () => setDraft(undefined),
  };
}
