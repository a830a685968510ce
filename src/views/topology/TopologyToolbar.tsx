/*
 * Shows the project's name and totals, the search, the zoom buttons and the switch for the
 * sidebar. It keeps no state of its own: zooming goes straight to the view object, while choosing
 * a node or toggling the sidebar is reported to the parent.
 */
import { Layers, Maximize, Minus, Plus } from 'lucide-react';
import { useTexts } from '../../translations/useTexts.ts';
import type { TopologyView } from './createTopologyView.ts';
import type { TopologyLayout, TopologyModel } from './TopologyModel.ts';
import { TopologySearch } from './TopologySearch.tsx';

/**
 * Passed to zoomBy with a minus sign for zooming out, so that both buttons use the same amount.
 */
const ZOOM_STEP = 0.15;

interface Props {
  readonly name: string;
  readonly counts: TopologyModel['counts'];
  readonly layout: TopologyLayout;
  /**
   * The reset and fit buttons use resetZoom and fit directly as click handlers, so both must work
   * without being called on the view object, and they receive the click event as an argument. The
   * element behind percentage gets no text here, so rendering the toolbar doesn't supply the zoom
   * value.
   */
  readonly view: TopologyView;
  readonly hasSidebar: boolean;
  readonly onToggleSidebar: () => void;
  readonly onChoose: (nodeId: string) => void;
}

export function TopologyToolbar(props: Props) {
  const { name, counts, layout, view, hasSidebar, onToggleSidebar, onChoose } = props;
  const { t } = useTexts();
  return (
    <header className="topology-toolbar">
      <div className="about">
        <h1>{name}</h1>
        <p className="soft">{t('topologyCad.statsSummary', counts)}</p>
      </div>
      <TopologySearch layout={layout} onChoose={onChoose} />
      {/* biome-ignore lint/a11y/useSemanticElements: a fieldset is for input fields */}
      <div role="group" className="zoom" aria-label={t('topologyCad.zoomLabel')}>
        <button type="button" aria-label={t('topologyCad.zoomOut')} onClick={() => view.zoomBy(-ZOOM_STEP)}>
          <Minus size={20} aria-hidden />
        </button>
        <button type="button" onClick={view.resetZoom}>
          <span className="read-out">{t('topologyCad.zoomReset')}</span>
          <span ref={view.percentage} aria-hidden />
        </button>
        <button type="button" aria-label={t('topologyCad.zoomIn')} onClick={() => view.zoomBy(ZOOM_STEP)}>
          <Plus size={20} aria-hidden />
        </button>
        <button
          type="button"
          aria-label={t('topologyCad.fitAll')}
          title={t('topologyCad.fitAll')}
          onClick={view.fit}
        >
          <Maximize size={20} aria-hidden />
        </button>
      </div>
      <button type="button" className="layers" aria-expanded={hasSidebar} onClick={onToggleSidebar}>
        <Layers size={20} aria-hidden />
        {t('topologyCad.layersButton')}
      </button>
    </header>
  );
}
