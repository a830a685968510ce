import { useLayoutEffect, useState } from 'react';
import { createTopologyView, type TopologyView } from './createTopologyView.ts';
import type { TopologyLayout } from './TopologyModel.ts';

/** Returns the view of a project's drawing, for the canvas and for the buttons outside it. */
export function useTopologyView(layout: TopologyLayout | undefined, projectId: string): TopologyView {
  const [view] = useState(createTopologyView);
  useLayoutEffect(() => view.stage.show(layout, projectId), [view, layout, projectId]);
  return view;
}
