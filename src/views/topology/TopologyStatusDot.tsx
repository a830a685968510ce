import type { TopologyNodeStatus } from './TopologyModel.ts';
import { topologyStatusColor } from './topologyMarks.ts';
import './canvas.css';

/** Full, half, empty, or a triangle that warns: it can be told without its colour. */
export function TopologyStatusDot({ status }: { readonly status: TopologyNodeStatus }) {
  return (
    <span
      className="topology-status"
      data-status={status}
      style={{ color: topologyStatusColor(status) }}
      aria-hidden
    />
  );
}
