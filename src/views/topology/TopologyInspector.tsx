/*
 * Renders the panel for one selected node: a head, a row of tabs and the body of the open tab. The
 * open tab and the chosen EVS are state of this component, while the selection belongs to the
 * parent, which hears of changes through onSelectNode and onClose. The highlight's path to the POP
 * serves two tabs: it is turned into nodes for the overview, and it goes into the choice of EVS
 * panels to offer.
 */
import { useMemo, useState } from 'react';
import { FilterTabs } from '../../core/ui/FilterTabs.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import { type ChosenSlot, EvsPanelView } from './inspector/EvsPanelView.tsx';
import { InspectorHead } from './inspector/InspectorHead.tsx';
import { NodeCables } from './inspector/NodeCables.tsx';
import { NodeChecklist } from './inspector/NodeChecklist.tsx';
import { NodeOverview } from './inspector/NodeOverview.tsx';
import { offerPanels } from './inspector/offerPanels.ts';
import type {
  EvsPanel,
  TopologyHighlightSet,
  TopologyLayoutEdge,
  TopologyLayoutNode,
} from './TopologyModel.ts';
import './inspector/inspector.css';

interface Props {
  readonly projectId: string;
  readonly node: TopologyLayoutNode;
  readonly nodeById: ReadonlyMap<string, TopologyLayoutNode>;
  readonly edges: readonly TopologyLayoutEdge[];
  readonly highlight: TopologyHighlightSet;
  readonly evsPanels: readonly EvsPanel[];
  /** Selects a node and moves it to the middle of the drawing. */
  readonly onSelectNode: (nodeId: string) => void;
  readonly onClose: () => void;
}

/**
 * Sets the order of the tabs. Each value also completes a text key under topologyCad.tabs and
 * needs its own branch in the markup below, or its tab stays empty.
 */
const tabs = ['overview', 'evs', 'checklist', 'cables'] as const;
type InspectorTab = (typeof tabs)[number];

/** Shows details of the selected node. The open tab and EVS are kept when the user selects another node. */
export function TopologyInspector(props: Props) {
  const { projectId, node, nodeById, edges, highlight, evsPanels, onSelectNode, onClose } = props;
  const { t } = useTexts();
  const [tab, setTab] = useState<InspectorTab>('overview');
  const [slot, setSlot] = useState<ChosenSlot>({ panelKey: '' });
  const [shownId, setShownId] = useState(node.id);
  // Setting state during rendering makes React start over before it shows anything, so the
  // previous node's slot doesn't appear under the new one. The condition is false in the second
  // pass, which ends the repetition.
  if (shownId !== node.id) {
    setShownId(node.id);
    // Carries over the panel alone; whatever else was chosen in it belonged to the previous node.
    setSlot({ panelKey: slot.panelKey });
  }
  const { pathToPopIds } = highlight;
  const panels = useMemo(() => offerPanels(node, evsPanels, pathToPopIds), [node, evsPanels, pathToPopIds]);

  return (
    <section className="topology-inspector panel" aria-label={t('topologyCad.inspectorTitle')}>
      <InspectorHead projectId={projectId} node={node} onClose={onClose} />
      <FilterTabs
        label={t('topologyCad.inspectorTabsLabel')}
        items={tabs.map((value) => ({ value, label: t(`topologyCad.tabs.${value}`) }))}
        value={tab}
        onChange={setTab}
      />
      {tab === 'overview' && (
        <NodeOverview
          projectId={projectId}
          node={node}
          chain={pathToPopIds.flatMap((id) => nodeById.get(id) ?? [])}
          onSelectNode={onSelectNode}
        />
      )}
      {tab === 'evs' && <EvsPanelView node={node} panels={panels} chosen={slot} onChoose={setSlot} />}
      {tab === 'checklist' && <NodeChecklist projectId={projectId} node={node} />}
      {tab === 'cables' && (
        <NodeCables nodeId={node.id} nodeById={nodeById} edges={edges} onSelectNode={onSelectNode} />
      )}
    </section>
  );
}
