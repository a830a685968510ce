import { apiPath } from '../../core/api/apiPath.ts';
import { queryKeys } from '../../core/api/queryKeys.ts';
import { readAllQuery } from '../../core/api/readQuery.ts';
import { SpliceTask } from '../../core/contracts/spliceTasks.ts';
import type { WorkObjectKind } from '../../core/contracts/work.ts';
import type { KnownCable } from '../../core/display/cableTwins.ts';
import { nameMentionedCable } from '../../core/display/nameMentionedCable.ts';
import { nameTube } from '../../core/display/nameTube.ts';

/** Fetches all splice tasks of a project. The list and the pages of the single splices share this query. */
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

/** All known cables at the splice's closure or POP. Names depend on which other cables there are. */
type Cables = readonly KnownCable[];

/** Names a splice by its source tube, as users do: "C1 · HK-Bd 4". */
export function nameTask({ sourceTube: { number, connection } }: SpliceTask, cables: Cables): string {
  return `${nameMentionedCable(connection, cables)} · ${nameTube(number, connection, 'source')}`;
}

/** Names the target of a splice: a tube, or a position on an EVS. */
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

/** Returns the closure or POP where the splice is made. */
export function ownerOf({ popId, muffeId, plan }: SpliceTask): {
  readonly kind: Exclude<WorkObjectKind, 'Kvz'>;
  readonly id: string;
} {
  if (popId) return { kind: 'Pop', id: popId };
  return { kind: 'Muffe', id: muffeId ?? plan.muffeId ?? plan.muffe?.id ?? '' };
}
