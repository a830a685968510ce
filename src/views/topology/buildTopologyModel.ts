import type { OfflinePackage } from '../../core/contracts/offlinePackage.ts';
import type { QueuedOperation } from '../../offline/offlineTypes.ts';
import { applyPendingOperations } from '../../offline/packages/applyPendingOperations.ts';
import { indexPackage } from '../../offline/packages/indexPackage.ts';
import { selectPackageOperations } from '../../offline/packages/selectPackageOperations.ts';
import { findLatestIn } from '../../offline/queue/findLatestIn.ts';
import { buildEvsPanels } from './buildEvsPanels.ts';
import { describeEdge } from './describeEdge.ts';
import { describeNode } from './describeNode.ts';
import { drawNetwork } from './drawNetwork.ts';
import type { TopologyEdge, TopologyLayout, TopologyModel, TopologyNode } from './TopologyModel.ts';

export type EvsNumbersByPop = Readonly<Record<string, readonly number[]>>;

/**
 * Creates the drawing of a package with the queued work applied. Describes only the changed objects and cables
 * again; the rest is memoized.
 */
export function buildTopologyModel(
  offlinePackage: OfflinePackage,
  operations: readonly QueuedOperation[] = [],
  onlineEvsByPop: EvsNumbersByPop = {},
): TopologyModel {
  const { project, objects } = offlinePackage;
  const network = drawNetwork(offlinePackage);
  const queued = selectPackageOperations(offlinePackage, operations);
  const latest = findLatestIn(queued);

  const changedNodes = [
    ...selectChanged(objects, 'objects', offlinePackage, queued),
    ...objects.filter(({ id }) => onlineEvsByPop[id]),
  ].map((object) =>
    describeNode(object, network.dataById.get(object.id) ?? {}, latest, onlineEvsByPop[object.id]),
  );
  const { cables } = applyPendingOperations(offlinePackage, operations);
  const changedEdges = selectChanged(cables, 'cables', offlinePackage, queued).flatMap(
    (cable) => describeEdge(cable, network.nodeById, offlinePackage.cables) ?? [],
  );
  const layout = changeValues(network.layout, changedNodes, changedEdges);

  return {
    project: {
      id: project.id,
      name: project.name ?? '',
      locality: project.locality,
      status: project.status,
    },
    layout,
    evsPanels: objects.flatMap(({ id, kind, assignments = [] }) => {
      const pop = kind === 'Pop' && layout.nodeById.get(id);
      const reserves = network.dataById.get(id)?.fieldPlan?.reserves ?? [];
      return pop ? buildEvsPanels(pop, { assignments, reserves }, { ...network, latest }) : [];
    }),
    counts: network.counts,
  };
}

/**
 * Returns the objects or cables that the operations change, directly or in one of their parts. `holders` must have the
 * package's order.
 */
function selectChanged<Holder>(
  holders: readonly Holder[],
  kind: 'objects' | 'cables',
  offlinePackage: OfflinePackage,
  operations: readonly QueuedOperation[],
): Holder[] {
  // Indexing a package takes longer than everything else here.
  if (operations.length === 0) return [];
  const positions = indexPackage(offlinePackage)[kind];
  const written = new Set(operations.flatMap(({ wire }) => positions.get(wire.objectId) ?? []));
  return [...written].flatMap((position) => holders[position] ?? []);
}

/** Replaces the changed nodes and cables. All others stay the same objects, so that they aren't rendered again. */
function changeValues(
  layout: TopologyLayout,
  changedNodes: readonly TopologyNode[],
  changedEdges: readonly TopologyEdge[],
): TopologyLayout {
  if (changedNodes.length === 0 && changedEdges.length === 0) return layout;
  const nodes = changeById(layout.nodes, changedNodes);
  return {
    ...layout,
    nodes,
    edges: changeById(layout.edges, changedEdges),
    orphanNodes: nodes.filter(({ orphan }) => orphan),
    nodeById: new Map(nodes.map((node) => [node.id, node])),
  };
}

function changeById<Placed extends Changed, Changed extends { readonly id: string }>(
  placed: readonly Placed[],
  changed: readonly Changed[],
): readonly Placed[] {
  const changedById = new Map(changed.map((entry) => [entry.id, entry]));
  return placed.map((entry) => {
    const values = changedById.get(entry.id);
    return values ? { ...entry, ...values } : entry;
  });
}
