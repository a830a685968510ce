import { objectPath } from '../../../core/display/objectPath.ts';
import type { TopologyNode, TopologyNodeKind } from '../TopologyModel.ts';

type Node = Pick<TopologyNode, 'id' | 'kind'>;

const WORK_KINDS = { POP: 'Pop', MUFFE: 'Muffe', KVZ: 'Kvz' } as const;
const CHECKLISTS: Readonly<Record<TopologyNodeKind, string>> = {
  POP: 'installation',
  MUFFE: 'checklist',
  KVZ: 'checklist',
};

/** Returns the path of the page of the node's object. */
export function nodeRoute(projectId: string, { id, kind }: Node): string {
  return objectPath(projectId, WORK_KINDS[kind], id);
}

export function nodeChecklistRoute(projectId: string, node: Node): string {
  return `${nodeRoute(projectId, node)}/${CHECKLISTS[node.kind]}`;
}

/** Returns undefined for a cabinet, since its splices are those of its closure. */
export function nodeSpliceRoute(projectId: string, node: Node): string | undefined {
  if (node.kind === 'KVZ') return undefined;
  return `${nodeRoute(projectId, node)}/${node.kind === 'POP' ? 'splice-plan' : 'splice-map'}`;
}
