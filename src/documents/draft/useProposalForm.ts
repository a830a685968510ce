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

/** What an entry proposes, as somebody types it. */
export function useProposalForm(place: DraftPlace, { entry, take }: HeldEntry) {
  const write = useServerWrite('document');
  // What is typed while a new one is being saved stays with it.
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
    onSaved: (answer) => setKeptId(readAnswer(ImportEntry, answer).id),
  });
  return {
    // The form goes on with the entry that it has created: the next press changes that one.
    form: { ...form, created: undefined },
    // Its choices offer nothing else.
    proposal: toProposal(form.values as EntryValues),
    change: ({ fields, ...rest }: Partial<Proposal>) =>
      form.change({ ...rest, ...(fields && spreadFields(fields)) }),
  };
}
