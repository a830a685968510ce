import { apiPath } from '../../core/api/apiPath.ts';
import { queryKeys } from '../../core/api/queryKeys.ts';
import { readAllQuery } from '../../core/api/readQuery.ts';
import { SpliceTask } from '../../core/contracts/spliceTasks.ts';
import type { WorkObjectKind } from '../../core/contracts/work.ts';
import type { KnownCable } from '../../core/display/cableTwins.ts';
import { nameMentionedCable } from '../../core/display/nameMentionedCable.ts';
import { nameTube } from '../../core/display/nameTube.ts';

/** All splices of a project that are to be made: one answer for their list and for the page of each. */
export function spliceTasksQuery(projectId: string) {
  return {
    ...readAllQuery(
      queryKeys.spliceTasks(projectId),
      apiPath`/projects/${projectId}/planning/tasks`,
      SpliceTask,
    ),
    refetchInterval: 30_000,
  };
}

/** All at the closure or POP of a splice, as far as they are known: among them its cables are named. */
type Cables = readonly KnownCable[];

/** Where a splice comes from, which is also what people call it: "C1 · HK-Bd 4". */
export function nameTask({ sourceTube: { number, connection } }: SpliceTask, cables: Cables): string {
  return `${nameMentionedCable(connection, cables)} · ${nameTube(number, connection, 'source')}`;
}

/** Onto what it is made. */
export function nameTarget({ targetTube, evs, cassette, position }: SpliceTask, cables: Cables): string {
  if (targetTube) {
    const { number, connection } = targetTube;
    return `${nameMentionedCable(connection, cables)} · ${nameTube(number, connection, 'target')}`;
  }
  return `EVS ${evs?.number ?? ''} · ${cassette?.number ?? ''}/${position?.code ?? ''}`;
}

export function readTaskState({ progress }: SpliceTask): 'COMPLETED' | 'ACTIVE' | 'NOT_STARTED' {
  if (progress.completed) return 'COMPLETED';
  return progress.startedAt === null ? 'NOT_STARTED' : 'ACTIVE';
}

/** The closure or POP where it is made. */
export function ownerOf({ popId, muffeId, plan }: SpliceTask): {
  readonly kind: Exclude<WorkObjectKind, 'Kvz'>;
  readonly id: string;
} {
  if (popId) return { kind: 'Pop', id: popId };
  return { kind: 'Muffe', id: muffeId ?? plan.muffeId ?? plan.muffe?.id ?? '' };
}
