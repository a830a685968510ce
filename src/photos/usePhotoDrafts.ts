import { useContext, useState, useSyncExternalStore } from 'react';
import { useDirtyFlag } from '../core/ui/useDirtyFlag.ts';
import { LeaveGuardContext } from '../editing/forms/LeaveGuardContext.ts';
import { createPhotoDrafts, type Draft, type PhotoDrafts } from './createPhotoDrafts.ts';

/** The draft of a photo section. It counts as unsaved input as soon as it contains a picture. */
export function usePhotoDrafts(): { readonly draft?: Draft; readonly drafts: PhotoDrafts } {
  const { askBefore } = useContext(LeaveGuardContext);
  const [drafts] = useState(() => createPhotoDrafts(askBefore));
  const draft = useSyncExternalStore(drafts.subscribe, drafts.get);
  useDirtyFlag(`photo/${draft?.key ?? 'none'}`, draft?.selection !== undefined);
  return { draft, drafts };
}
