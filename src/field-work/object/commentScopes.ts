import { KvzChecklistCode, MuffeChecklistCode } from '../../core/contracts/enumerations.ts';
import type { PackageCable, SnapshotData } from '../../core/contracts/offlinePackage.ts';
import type { OperationPlan } from '../../core/contracts/operations.ts';
import type { WorkAssignment, WorkObject } from '../../core/contracts/work.ts';
import { cableLabelFromObject } from '../../core/display/cableLabelFromObject.ts';
import { nameSplicedCable } from '../../core/display/nameSplicedCable.ts';
import { nameSplicedTube } from '../../core/display/nameSplicedTube.ts';
import { nameSpliceTarget } from '../../core/display/nameSpliceTarget.ts';
import { translate } from '../../translations/translate.ts';

/** What a comment is about, as "<member of the payload>:<value>"; empty for the whole object. */
export type CommentScopeKey = '' | `${ScopeMember}:${string}`;
type ScopeMember = 'itemCode' | 'checklistCode' | 'workId' | 'assignmentId';

export interface CommentScopeChoice {
  readonly scope: CommentScopeKey;
  readonly label: string;
  /** For a splice: the plan on which the comment is based. */
  readonly plan?: OperationPlan | undefined;
}

export function listCommentScopes(
  object: WorkObject,
  { works = [] }: SnapshotData,
  cables: readonly PackageCable[],
): CommentScopeChoice[] {
  const whole: CommentScopeChoice = { scope: '', label: translate('comments') };
  if (object.kind === 'Kvz') {
    const items = KvzChecklistCode.options.map((code): CommentScopeChoice => {
      return { scope: `itemCode:${code}`, label: translate(`checklist.${code}`) };
    });
    return [whole, ...items];
  }
  const splices = (object.assignments ?? []).map((assignment): CommentScopeChoice => {
    const plan = assignment.offline?.plan ?? undefined;
    return { scope: `assignmentId:${assignment.id}`, label: nameSplice(assignment, cables), plan };
  });
  if (object.kind === 'Pop') return [whole, ...splices];
  const items = MuffeChecklistCode.options.map((code): CommentScopeChoice => {
    return { scope: `checklistCode:${code}`, label: translate(`offlineField.muffe.${code}`) };
  });
  const directions = works.map(({ id, connectionId }): CommentScopeChoice => {
    const cable = cables.find((candidate) => candidate.id === connectionId);
    const label = `${translate('offlineField.direction')} · ${cableLabelFromObject(cable, object.id, cables)}`;
    return { scope: `workId:${id}`, label };
  });
  return [whole, ...items, ...directions, ...splices];
}

/** The payload's member for a scope. */
export function readCommentScope(scope: CommentScopeKey): Readonly<Record<string, string>> {
  if (scope === '') return {};
  const colon = scope.indexOf(':');
  return { [scope.slice(0, colon)]: scope.slice(colon + 1) };
}

function nameSplice(assignment: WorkAssignment, cables: readonly PackageCable[]): string {
  const source = `${nameSplicedCable(assignment, 'source', cables)} · ${nameSplicedTube(assignment, 'source', cables)}`;
  return `${source} → ${nameSpliceTarget(assignment, cables)}`;
}
