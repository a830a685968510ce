import type { TopologyNodeStatus } from './TopologyModel.ts';
import { topologyStatusColor } from './topologyMarks.ts';
import './canvas.css';

/**
 * Shows a status by shape, so that it can be recognised without colour: full, half, empty, or a warning triangle.
 */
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
