import { useLayoutEffect, useState } from 'react';
import { createTopologyView, type TopologyView } from './createTopologyView.ts';
import type { TopologyLayout } from './TopologyModel.ts';

/** The view of a project's drawing, for its canvas and for what moves it from outside. */
export function useTopologyView(layout: TopologyLayout | undefined, projectId: string): TopologyView {
  const [view] = useState(createTopologyView);
  useLayoutEffect(() => view.stage.show(layout, projectId), [view, layout, projectId]);
  return view;
}
