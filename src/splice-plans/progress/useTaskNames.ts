import type { SpliceTask } from '../../core/contracts/spliceTasks.ts';
import { type CablePoint, useCablesAtEach } from '../../editing/cables/useCablesAt.ts';
import { nameTarget, nameTask, ownerOf } from './spliceTasks.ts';

/** Returns functions that name the splices of a list, based on the cables at each splice's closure or POP. */
export function useTaskNames(projectId: string, tasks: readonly SpliceTask[]) {
  const places = [...new Map(tasks.map((task) => [ownerOf(task).id, placeOf(task)])).values()];
  const cablesAt = useCablesAtEach(projectId, places);
  const cablesOf = (task: SpliceTask) =>
    cablesAt[places.findIndex(({ id }) => id === ownerOf(task).id)] ?? [];
  return {
    nameTask: (task: SpliceTask) => nameTask(task, cablesOf(task)),
    nameTarget: (task: SpliceTask) => nameTarget(task, cablesOf(task)),
  };
}

function placeOf(task: SpliceTask): CablePoint {
  const { kind, id } = ownerOf(task);
  return { type: kind === 'Pop' ? 'POP' : 'MUFFE', id };
}
