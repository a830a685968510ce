import type { ImportEntry } from '../../core/contracts/importEntries.ts';
import { cleanLabel } from '../../core/display/cleanLabel.ts';
import { joinKind } from '../../core/display/joinKind.ts';
import { translate } from '../../translations/translate.ts';

type Named = Pick<ImportEntry, 'objectType' | 'fields'>;

/** Returns the name of an entry, or its kind if the document contains no name. */
export function entryLabel({ objectType, fields }: Named): string {
  const { number, designation, cableDesignation, tubeNumber } = fields;
  const kind = translate(`editing.objects.${objectType}`);
  const name = cleanLabel(number ?? designation ?? cableDesignation, kind);
  return tubeNumber ? `${name} · Bd ${tubeNumber}` : name;
}

/** Returns the kind and the name of an entry, as in "KVz · 301". */
export function entryTitle(entry: Named): string {
  return joinKind(translate(`editing.objects.${entry.objectType}`), entryLabel(entry));
}
