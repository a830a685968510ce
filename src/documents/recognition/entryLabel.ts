import type { ImportEntry } from '../../core/contracts/importEntries.ts';
import { cleanLabel } from '../../core/display/cleanLabel.ts';
import { joinKind } from '../../core/display/joinKind.ts';
import { translate } from '../../translations/translate.ts';

type Named = Pick<ImportEntry, 'objectType' | 'fields'>;

/** What an entry of an import draft is called; by its kind where the document names nothing. */
export function entryLabel({ objectType, fields }: Named): string {
  const { number, designation, cableDesignation, tubeNumber } = fields;
  const kind = translate(`editing.objects.${objectType}`);
  const name = cleanLabel(number ?? designation ?? cableDesignation, kind);
  return tubeNumber ? `${name} · Bd ${tubeNumber}` : name;
}

/** The same behind its kind. */
export function entryTitle(entry: Named): string {
  return joinKind(translate(`editing.objects.${entry.objectType}`), entryLabel(entry));
}
