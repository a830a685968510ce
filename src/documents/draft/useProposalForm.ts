import { useState } from 'react';
import { ImportEntry } from '../../core/contracts/importEntries.ts';
import { readAnswer } from '../../core/contracts/readAnswer.ts';
import { useVersionedForm } from '../../editing/forms/useVersionedForm.ts';
import { useServerWrite } from '../../editing/writing/useServerWrite.ts';
import {
  EntryForm,
  type EntryValues,
  newProposal,
  type Proposal,
  readProposal,
  spreadFields,
  toEntryValues,
  toProposal,
} from './entryForm.ts';
import { createEntry, type DraftPlace, updateEntry } from './importEntries.ts';
import type { HeldEntry } from './useHeldEntry.ts';

/** The form for what an entry proposes. `onCreated` is skipped if the user has typed something else since. */
export function useProposalForm(
  place: DraftPlace,
  { entry, take }: HeldEntry,
  onCreated?: (entryId: string) => void,
) {
  const write = useServerWrite('document');
  // The id under which unsaved input is kept. It stays 'new' if the user types during the first save, so that this
  // input isn't lost.
  const [keptId, setKeptId] = useState(entry?.id ?? 'new');
  const form = useVersionedForm({
    values: toEntryValues(entry ? readProposal(entry) : newProposal),
    version: entry?.version,
    contract: EntryForm,
    keptAs: `import-entry:${place.revisionId}/${keptId}`,
    write,
    send: ({ version = 0, objectType, ...changes }, then) => {
      const sent = entry
        ? updateEntry(place, entry.id, { version, ...changes })
        : createEntry(place, { objectType, ...changes, regionIds: [] });
      write.mutate(sent, {
        ...then,
        onStored(answer) {
          then.onStored?.(answer);
          take(readAnswer(ImportEntry, answer));
        },
      });
    },
    onSaved(answer) {
      const { id } = readAnswer(ImportEntry, answer);
      setKeptId(id);
      // Not only after the first save: if the user typed during that one, this hasn't been called yet.
      if (keptId === 'new') onCreated?.(id);
    },
  });
  return {
    // Hides the note that an entry was created: the form continues with this entry, and the next save updates it.
    form: { ...form, created: undefined },
    // The form's selects only offer valid values.
    proposal: toProposal(form.values as EntryValues),
    change: ({ fields, ...rest }: Partial<Proposal>) =>
      form.change({ ...rest, ...(fields && spreadFields(fields)) }),
  };
}
