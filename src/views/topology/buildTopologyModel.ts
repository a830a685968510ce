import type { OfflinePackage } from '../../core/contracts/offlinePackage.ts';
import type { QueuedOperation } from '../../offline/offlineTypes.ts';
import { layoutTopology } from './layoutTopology.ts';
import type { TopologyModel } from './TopologyModel.ts';

export type EvsNumbersByPop = Readonly<Record<string, readonly number[]>>;

/** The project's network to be drawn, with the queued work laid over it. */
export function buildTopologyModel(
  { project }: OfflinePackage,
  _operations: readonly QueuedOperation[] = [],
  _onlineEvsByPop: EvsNumbersByPop = {},
): TopologyModel {
  return {
    project: {
      id: project.id,
      name: project.name ?? '',
      locality: project.locality,
      status: project.status,
    },
    layout: layoutTopology([], []),
    evsPanels: [],
    counts: { pops: 0, muffen: 0, kvz: 0, cables: 0 },
  };
}
