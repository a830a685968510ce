/*
 * Checks a reviewer's decision against the whole application and then writes it to the chosen
 * items. The new values are first built as copies, so a refusal by the check leaves the
 * application as it was. Once the copies pass, they are merged into the stored items, the version
 * moves on and the change is logged at the document.
 */
import type { ApplicationItemsInput } from '../../src/core/contracts/importApplication.ts';
import type { Change } from '../Change.ts';
import { logAtDocument } from '../changes/changeDocument.ts';
import { found, nextVersion, Refusal } from '../Refusal.ts';
import type { ApplicationItemRecord, ApplicationRecord } from '../records/documents.ts';
import type { ProjectRecord } from '../records/project.ts';
import { findFaults } from './findFaults.ts';
import { referredIn } from './findReferred.ts';
import { dropEmpty } from './readEntries.ts';

/** Saves the reviewer's decision on one or more items. */
export function changeItems(
  project: ProjectRecord,
  application: ApplicationRecord,
  change: Change,
  { version, ids, reason, fields, targetId, targetType, ...decision }: ApplicationItemsInput,
): void {
  if (application.status !== 'DRAFT') throw new Refusal(409, 'IMPORT_APPLICATION_IMMUTABLE');
  const next = nextVersion(application.version, version);
  const { action, confirmed, selected } = decision;
  const changed = ids.map((id): ApplicationItemRecord => {
    const item = found(application.items.find((candidate) => candidate.id === id));
    const chosen = action ?? item.action;
    // An item keeps its earlier target when the action becomes something else. `targetOf` ignores
    // it then.
    const hasTarget = chosen === 'LINK_EXISTING' || chosen === 'UPDATE_DRAFT';
    return {
      ...item,
      fields: fields === undefined ? item.fields : dropEmpty(fields),
      action: chosen,
      confirmed: confirmed ?? item.confirmed,
      selected: selected ?? item.selected,
      ...(hasTarget && targetId !== undefined && { targetId, targetType: targetType ?? null }),
    };
  });
  if (confirmed) checkWhole(project, application, changed);
  // Items outside `ids` find no entry here, and `Object.assign` with undefined leaves them alone.
  const byId = new Map(changed.map((item) => [item.id, item]));
  for (const item of application.items) Object.assign(item, byId.get(item.id));
  application.version = next;
  const document = found(project.documents.get(application.documentId));
  const changes = { ...decision, count: ids.length, reason };
  logAtDocument(project, change, 'IMPORT_ITEMS_REVIEWED', document, { changes });
}

/** An item can't be confirmed while values are missing that only the reviewer can add. */
function checkWhole(
  project: ProjectRecord,
  { items }: ApplicationRecord,
  confirmed: readonly ApplicationItemRecord[],
): void {
  // The changed copies come last because `referredIn` keeps the last item for each id, so
  // references see the new values before they are stored.
  const refer = referredIn(project, [...items, ...confirmed]);
  const faults = confirmed.flatMap((item) => findFaults(item, refer));
  // Faults with other codes, such as `IMPORT_TUBE_CAPACITY`, don't stop a confirmation.
  const fault = ['IMPORT_TARGET_REQUIRED', 'IMPORT_FIELDS_REQUIRED'].find((code) => faults.includes(code));
  if (fault !== undefined) throw new Refusal(409, fault);
}
