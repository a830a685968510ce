import { z } from 'zod';
import { FieldValues, type ObjectEditInfo } from '../../core/contracts/editing.ts';
import type { HistoryEntry } from '../../core/contracts/history.ts';
import { hideSecrets } from '../history/hideSecrets.ts';
import { objectRoute } from '../objectRoute.ts';
import type { EditedObject } from './editObject.ts';
import { type FieldDifference, listDifferences } from './nameFieldValue.ts';

const text = z.string().optional().catch(undefined);
const values = FieldValues.optional().catch(undefined);

/** What an entry can tell of a change. Older ones tell less, or something else. */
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
  /** The plan revision that the change has led to. */
  readonly revisionId: string | undefined;
  /** The page of that revision, or of the splice's plan. */
  readonly planRoute: string | undefined;
  /** It waits for the approval of that revision. */
  readonly isProposed: boolean;
  /** What a report has come to. */
  readonly reportStatus: string | undefined;
  /** Nobody has dealt with what it reports. */
  readonly isOpenReport: boolean;
  readonly report: Readonly<Record<'field' | 'incorrect' | 'suggested' | 'comment', string>> | undefined;
  readonly differences: readonly FieldDifference[];
}

/** What the dialog's history shows. */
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

/** Whose plans a change of the object leads to. */
export function planOwner({ kind, id }: EditedObject, { row }: ObjectEditInfo) {
  return { popId: row.popId, muffeId: row.muffeId ?? (kind === 'Muffe' ? id : undefined) };
}

function readText(value: unknown): string | undefined {
  return typeof value === 'string' ? value : undefined;
}
