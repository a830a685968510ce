import { cableColorStyle } from '../../core/display/cableColors.ts';
import { formatPercent } from '../../core/display/formatPercent.ts';
import type { TopologyEdge, TopologyNode, TopologyNodeStatus } from './TopologyModel.ts';

export function topologyStatusColor(status: TopologyNodeStatus): string {
  if (status === 'COMPLETED') return '#059669';
  if (status === 'IN_PROGRESS') return '#d97706';
  return status === 'ISSUES' ? '#dc2626' : '#64748b';
}

/**
 * Returns the cable's own colour. If that is unknown, or hard to see like white and yellow, returns the colour of
 * the cable's type. A loop is always violet.
 */
export function topologyEdgeColor({ isLoop, cableColor, type }: TopologyEdge): string {
  if (isLoop) return '#7c3aed';
  const own = cableColorStyle(cableColor);
  if (own?.code === 'BLACK') return `light-dark(${own.hex}, ${own.border})`;
  if (own && own.code !== 'WHITE' && own.code !== 'YELLOW') return own.hex;
  if (type === 'MUFFE_TO_POP' || type === 'POP_TO_KVZ') return '#2563eb';
  return type === 'MUFFE_TO_MUFFE' ? '#d97706' : '#0d9488';
}

export function truncateText(text: string, length: number): string {
  return text.length <= length ? text : `${text.slice(0, length - 1)}…`;
}

export function topologyKindWord({ kind, physicalType }: TopologyNode): string {
  if (kind === 'POP') return physicalType === 'MFG' ? 'MFG' : 'PoP';
  return kind === 'MUFFE' ? 'MUFFE' : 'KVz';
}

/** Returns the progress of a node as a text that is short enough for its card. */
export function topologyFigure(node: TopologyNode): string {
  const { kind, plannedCassettes, installedCassettes, spliceTotal, spliceCompleted, progressPercent } = node;
  if (kind === 'KVZ' && plannedCassettes) return `${installedCassettes ?? 0}/${plannedCassettes} C`;
  if (spliceTotal) return `${spliceCompleted ?? 0}/${spliceTotal}`;
  return progressPercent === null ? '' : formatPercent(progressPercent);
}

const MOST_LETTERS = 22;

/** Returns the text at a cable. A long name is cut off, but never the cable's mark. */
export function topologyCableText({ label, mark, rezizCount, isLoop }: TopologyEdge): string {
  const ending = mark && label !== mark ? ` · ${mark}` : '';
  const name = truncateText(label.slice(0, label.length - ending.length), MOST_LETTERS - ending.length);
  return [name + ending, rezizCount && `${rezizCount}F`, isLoop && 'Kabel-Loop'].filter(Boolean).join(' · ');
}
