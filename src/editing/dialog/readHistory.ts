import { z } from 'zod';
import { FieldValues, type ObjectEditInfo } from '../../core/contracts/editing.ts';
import type { HistoryEntry } from '../../core/contracts/history.ts';
import { hideSecrets } from '../history/hideSecrets.ts';
import { objectRoute } from '../objectRoute.ts';
import type { EditedObject } from './editObject.ts';
import { type FieldDifference, listDifferences } from './nameFieldValue.ts';

const text = z.string().optional().catch(undefined);
const values = FieldValues.optional().catch(undefined);

/** What entries can contain about a change. Older entries contain less, or other data. */
const EntryChanges = z
  .object({
    reason: text,
    revisionId: text,
    before: values,
    after: values,
    field: text,
    incorrect: text,
    suggested: text,
    comment: text,
    reportId: text,
    status: text,
  })
  .catch({});

export interface ReadEntry extends Pick<HistoryEntry, 'id' | 'action' | 'createdAt' | 'actor'> {
  readonly reason: string | undefined;
  /** Id of the plan revision that the change has created. */
  readonly revisionId: string | undefined;
  /** Path of the page that shows this revision, or the plan of the splice. */
  readonly planRoute: string | undefined;
  /** Whether the change only takes effect once this revision is approved. */
  readonly isProposed: boolean;
  /** The outcome of an error report, for the entry of its review. */
  readonly reportStatus: string | undefined;
  /** Whether the entry is an error report that hasn't been reviewed yet. */
  readonly isOpenReport: boolean;
  readonly report: Readonly<Record<'field' | 'incorrect' | 'suggested' | 'comment', string>> | undefined;
  readonly differences: readonly FieldDifference[];
}

/** Reads the history of an object for the edit dialog. */
export function readHistory(object: EditedObject, info: ObjectEditInfo): readonly ReadEntry[] {
  const entries = info.history.map((entry) => ({ entry, changes: readChanges(entry) }));
  const reviewed = new Set(entries.map(({ changes }) => changes.reportId));
  return entries.map(({ entry: { id, action, createdAt, actor }, changes }) => {
    const { reason, revisionId, before = {}, after, field = '', incorrect = '', suggested = '' } = changes;
    const { comment } = changes;
    const planId = revisionId ?? (object.kind === 'SpliceAssignment' ? readText(before.planId) : undefined);
    return {
      id,
      action,
      createdAt,
      actor,
      reason,
      revisionId,
      planRoute:
        planId &&
        objectRoute(object.projectId, { kind: 'SplicePlan', id: planId, ...planOwner(object, info) }),
      isProposed: action === 'TECHNICAL_CORRECTION' && Boolean(revisionId) && carriesPending(object),
      reportStatus: changes.reportId && changes.status,
      isOpenReport: action === 'ERROR_REPORTED' && !reviewed.has(id),
      report: comment === undefined ? undefined : { field, incorrect, suggested, comment },
      differences: after ? listDifferences(before, after) : [],
    };
  });
}

function carriesPending({ kind }: EditedObject): boolean {
  return kind === 'Evs' || kind === 'Muffe';
}

function readChanges({ changes }: HistoryEntry) {
  return EntryChanges.parse(hideSecrets(changes));
}

/** Returns the POP or closure whose plans change together with the object. */
export function planOwner({ kind, id }: EditedObject, { row }: ObjectEditInfo) {
  return { popId: row.popId, muffeId: row.muffeId ?? (kind === 'Muffe' ? id : undefined) };
}

function readText(value: unknown): string | undefined {
  return typeof value === 'string' ? value : undefined;
}
