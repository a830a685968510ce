import type { OfflinePackage } from '../../core/contracts/offlinePackage.ts';
import { memoizeByReference } from '../../offline/packages/memoizeByReference.ts';
import { createCableReach } from './createCableReach.ts';
import { describeEdge } from './describeEdge.ts';
import { describeNode } from './describeNode.ts';
import { layoutTopology } from './layoutTopology.ts';
import type { TopologyNodeKind } from './TopologyModel.ts';

/** Lays out the network of a package. Done only once per package, since field work never changes the layout. */
export const drawNetwork = memoizeByReference(({ objects, snapshots, cables }: OfflinePackage) => {
  const dataById = new Map(snapshots.map(({ id, data }) => [id, data]));
  const nodes = objects.map((object) =>
    describeNode(object, dataById.get(object.id) ?? {}, findNothingQueued),
  );
  const nodeById = new Map(nodes.map((node) => [node.id, node]));
  const layout = layoutTopology(
    nodes,
    cables.flatMap((cable) => describeEdge(cable, nodeById, cables) ?? []),
  );
  const count = (wanted: TopologyNodeKind) => nodes.filter(({ kind }) => kind === wanted).length;
  return {
    layout,
    dataById,
    nodeById,
    cables,
    findReach: createCableReach(layout),
    counts: {
      pops: count('POP'),
      muffen: count('MUFFE'),
      kvz: count('KVZ'),
      cables: layout.edges.length,
    },
  };
});

function findNothingQueued(): undefined {}
