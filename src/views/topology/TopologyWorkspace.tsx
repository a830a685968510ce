/*
 * Holds the selection, the layers and the sidebar's state, and connects the toolbar, sidebar,
 * canvas and inspector. The selection is kept as an id and looked up in the layout on each render,
 * so the inspector gets the node of the current model. Selecting on the canvas goes to select,
 * which doesn't centre the node, while the search, the sidebar and the inspector use
 * selectAndCentre. Closing the inspector and clearing on the canvas both end in clear.
 */
import { useCallback, useMemo, useState } from 'react';
import { flushSync } from 'react-dom';
import { useTexts } from '../../translations/useTexts.ts';
import { TopologyCanvas } from './TopologyCanvas.tsx';
import { TopologyInspector } from './TopologyInspector.tsx';
import type { TopologyModel } from './TopologyModel.ts';
import { TopologySidebar } from './TopologySidebar.tsx';
import { TopologyToolbar } from './TopologyToolbar.tsx';
import { allLayers, layerOfKind, selectVisible } from './topologyLayers.ts';
import './topologyScreen.css';
import { topologyHighlight } from './topologyHighlight.ts';
import { useInspectorPlace } from './useInspectorPlace.ts';
import { useTopologyView } from './useTopologyView.ts';

const ROOM_FOR_SIDEBAR = 1024;

interface Props {
  readonly projectId: string;
  readonly model: TopologyModel;
  /** How much of the project is drawn. Undefined if the drawing is complete. */
  readonly part: { readonly loadedObjects: number; readonly totalObjects: number } | undefined;
}

/** The drawing with its toolbar, sidebar and inspector. */
export function TopologyWorkspace({ projectId, model, part }: Props) {
  const { t } = useTexts();
  const { layout, project, counts, evsPanels } = model;
  const view = useTopologyView(layout, projectId);
  // Read once, on the first render: a width of 1024 pixels opens the sidebar, 1023 doesn't.
  // Resizing the window later changes nothing here.
  const [hasSidebar, setHasSidebar] = useState(() => window.innerWidth >= ROOM_FOR_SIDEBAR);
  const [layers, setLayers] = useState(allLayers);
  const [selectedId, setSelectedId] = useState<string | null>(null);

  // Limits the canvas alone. The sidebar, search and inspector work with the full layout.
  const visible = useMemo(() => selectVisible(layout, layers), [layout, layers]);
  const highlight = useMemo(() => topologyHighlight(layout, selectedId), [layout, selectedId]);
  const found = selectedId === null ? undefined : layout.nodeById.get(selectedId);
  const selected = found && layers[layerOfKind[found.kind]] ? found : undefined;
  // Forgets an id that has no node or whose layer is off. Otherwise, switching the cabinets off
  // and on again would bring back the old selection. Setting null while rendering causes one more
  // pass, in which the condition is false.
  if (selectedId !== null && !selected) setSelectedId(null);

  const { place, coveredWidth, noteWayIn, leadBack } = useInspectorPlace(selected?.id);
  const select = useCallback(
    (nodeId: string) => {
      // Also runs when another node is chosen from within the open inspector, not just when it
      // opens.
      noteWayIn();
      setSelectedId(nodeId);
    },
    [noteWayIn],
  );
  const { centreOn } = view;
  const selectAndCentre = useCallback(
    (nodeId: string) => {
      // Open the inspector first: only then is it known how much of the drawing it covers.
      flushSync(() => select(nodeId));
      // The width is asked for by a call at this point, since a value from the last render would
      // predate the inspector that was just opened.
      centreOn(nodeId, coveredWidth());
    },
    [select, centreOn, coveredWidth],
  );
  // The inspector is still in the document when leadBack runs, since the new state takes effect
  // with the next render.
  const clear = useCallback(() => {
    leadBack();
    setSelectedId(null);
  }, [leadBack]);

  return (
    <section className="topology" aria-label={t('screenNav.modules.topology.title')}>
      {part && (
        <p role="status" className="work-warning">
          {t('deviceOffline.loadedObjects', { loaded: part.loadedObjects, total: part.totalObjects })}
        </p>
      )}
      <TopologyToolbar
        name={project.name}
        counts={counts}
        layout={layout}
        view={view}
        hasSidebar={hasSidebar}
        onToggleSidebar={() => setHasSidebar(!hasSidebar)}
        onChoose={selectAndCentre}
      />
      <div className="topology-workspace">
        {hasSidebar && (
          <TopologySidebar
            nodes={layout.nodes}
            layers={layers}
            selectedId={selectedId}
            onLayers={setLayers}
            onChoose={selectAndCentre}
            onClose={() => setHasSidebar(false)}
          />
        )}
        <div className="topology-drawing">
          <TopologyCanvas
            view={view}
            layout={layout}
            nodes={visible.nodes}
            edges={visible.edges}
            selectedId={selectedId}
            highlight={highlight}
            hasLabels={layers.labels}
            projectName={project.name}
            onSelect={select}
            onClear={clear}
          />
        </div>
        {selected && (
          <div ref={place} className="topology-inspection">
            <TopologyInspector
              projectId={projectId}
              node={selected}
              nodeById={layout.nodeById}
              edges={layout.edges}
              highlight={highlight}
              evsPanels={evsPanels}
              onSelectNode={selectAndCentre}
              onClose={clear}
            />
          </div>
        )}
      </div>
    </section>
  );
}
