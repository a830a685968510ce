import { type RefObject, useRef } from 'react';
import type { TopologyLayout } from './TopologyModel.ts';

/** The view of the drawing: what moves it, and what shows how large it is. */
export interface TopologyView {
  /** Shows all of it. */
  readonly fit: () => void;
  readonly centreOn: (nodeId: string) => void;
  /** Zooms about the middle. */
  readonly zoomBy: (step: number) => void;
  readonly resetZoom: () => void;
  /** For the element that shows the percentage, which is written there while fingers move. */
  readonly percentage: RefObject<HTMLSpanElement | null>;
}

export function useTopologyView(_layout: TopologyLayout | undefined, _projectId: string): TopologyView {
  const percentage = useRef<HTMLSpanElement>(null);
  return { fit() {}, centreOn() {}, zoomBy() {}, resetZoom() {}, percentage };
}
