import type { FetchQueryOptions } from '@tanstack/react-query';
import { apiPath } from '../../core/api/apiPath.ts';
import { searchNew } from '../../core/api/findWritten.ts';
import { serverWrite } from '../../core/api/serverWrite.ts';
import { DrumInput, type MaterialsSummary } from '../../core/contracts/materials.ts';
import type { DecimalLimits } from '../../core/display/decimals.ts';
import { useDraftState } from '../../editing/forms/useDraftState.ts';
import { useVersionedForm } from '../../editing/forms/useVersionedForm.ts';
import { useServerWrite } from '../../editing/writing/useServerWrite.ts';
import { useOpenAddition } from './useOpenAddition.ts';

export type StockQuery = FetchQueryOptions<MaterialsSummary, Error, MaterialsSummary>;

export type NewDrum = ReturnType<typeof useNewDrum>;

const METRES: DecimalLimits = { min: 1, max: 1_000_000, places: 0, inMetres: true };
const FIBRES: DecimalLimits = { min: 1, max: 10_000, places: 0 };

/**
 * The form for a new drum. Keeps the input while it is closed, and suggests the last number of fibres for the next
 * drum.
 */
export function useNewDrum(query: StockQuery) {
  const [lastCount, keepCount] = useDraftState('new-drum/fibres', () => 288);
  const write = useServerWrite('stock');
  const form = useVersionedForm({
    values: { drumNumber: '', initialMeters: null, rezizCount: lastCount, supplier: '', note: '' },
    numbers: { initialMeters: METRES, rezizCount: FIBRES },
    contract: DrumInput,
    keptAs: 'new-drum',
    write,
    send({ supplier, note, ...input }, then) {
      const drum = { ...input, supplier: supplier?.trim() || null, note: note?.trim() || null };
      write.mutate(serverWrite<DrumInput>('POST', apiPath`/materials/drums`, drum, searchDrum(query, drum)), {
        ...then,
        onStored(answer) {
          then.onStored?.(answer);
          keepCount(drum.rezizCount);
        },
      });
    },
    nameOfCreated: ({ drumNumber }) => drumNumber,
    onSaved: () => setIsOpen(false),
  });
  const [isOpen, setIsOpen] = useOpenAddition(form);
  // Hides "saved" when another action on the page is refused.
  const forgetSaved = () => write.isSuccess && write.reset();
  return { isOpen, setIsOpen, forgetSaved, form };
}

/** If the answer was lost, the new drum is recognized by its values. */
function searchDrum(query: StockQuery, typed: DrumInput) {
  return searchNew(
    query,
    ({ drums }) => drums,
    (drum) =>
      drum.drumNumber === typed.drumNumber &&
      drum.rezizCount === typed.rezizCount &&
      drum.initialMeters === typed.initialMeters &&
      drum.supplier === typed.supplier &&
      drum.note === typed.note,
  );
}
