import { type ReactNode, useCallback, useMemo, useRef, useState } from 'react';
import { useTexts } from '../../../translations/useTexts.ts';
import type { ObjectWork } from '../../object/ObjectWork.ts';
import { useTakeBack } from '../../object/useTakeBack.ts';
import { RefusedSplices } from '../RefusedSplices.tsx';
import { buildMuffeSpliceModel } from './buildMuffeSpliceModel.ts';
import { layQueueOver } from './layQueueOver.ts';
import { MuffeReserveAccordion } from './MuffeReserveAccordion.tsx';
import { MuffeSpliceCards } from './MuffeSpliceCards.tsx';
import { MuffeSpliceDiagram } from './MuffeSpliceDiagram.tsx';
import type { SpliceRow } from './MuffeSpliceModel.ts';
import type { SpliceControls } from './SpliceParts.tsx';
import './splices.css';
import { SpliceFilter } from './SpliceFilter.tsx';
import {
  readSpliceVanMode,
  readSpliceViewMode,
  type SpliceViewMode,
  storeSpliceVanMode,
  storeSpliceViewMode,
} from './spliceView.ts';
import { useShownRows } from './useShownRows.ts';
import { WorkbenchHeader } from './WorkbenchHeader.tsx';

interface Props extends Omit<SpliceControls, 'findWayBack'> {
  readonly work: ObjectWork;
  /** Whether the splices have a page of their own, which needs their heading as its title. */
  readonly isPage: boolean;
  readonly adminHref?: string;
  /** Replaces the diagram if the package contains too little data for it. */
  readonly legacyList: ReactNode;
}

/** Shows the splices of a closure, where a crew marks them as done. */
export function MuffeSpliceWorkbench({ work, isPage, adminHref, legacyList, ...handed }: Props) {
  const { t } = useTexts();
  const { object, snapshot, remaining, latest } = work;
  const { cables } = remaining;
  const fallbackCableLabel = t('reziz.physicalCable');
  const packaged = useMemo(
    () => buildMuffeSpliceModel({ task: object, snapshot, cables, fallbackCableLabel }),
    [object, snapshot, cables, fallbackCableLabel],
  );
  const model = useMemo(() => layQueueOver(packaged, latest), [packaged, latest]);
  const [view, setView] = useState(readSpliceViewMode);
  const [isVan, setIsVan] = useState(readSpliceVanMode);
  const [isReserveOpen, setIsReserveOpen] = useState(false);
  const shown = useShownRows(model.allAssignments, object.id);
  const [focusedId, setFocusedId] = useState<string>();
  const focused = model.allAssignments.find(({ id }) => id === focusedId);
  if (focusedId && !(focused && shown.isShown(focused))) setFocusedId(undefined);
  const controls = {
    ...handed,
    onComplete: useOneAtATime(handed.onComplete),
    findWayBack: useTakeBack(work.stored.project.id, object),
  };

  function chooseView(mode: SpliceViewMode) {
    setView(mode);
    storeSpliceViewMode(mode);
  }

  function toggleVan() {
    setIsVan(!isVan);
    storeSpliceVanMode(!isVan);
  }

  function openReserves() {
    setIsReserveOpen(true);
    requestAnimationFrame(() =>
      document.getElementById('muffe-local-reserves')?.scrollIntoView({ behavior: 'smooth' }),
    );
  }

  function drawSplices() {
    if (model.legacyFallback) {
      return (
        <>
          {!model.reservesAvailable && <p className="panel soft">{t('muffePlan.reservesUnavailable')}</p>}
          {legacyList}
        </>
      );
    }
    if (model.planStatus === 'NO_PLAN') return <p className="panel soft">{t('fieldPlan.noPlan')}</p>;
    return (
      <>
        {view === 'cards' ? (
          <MuffeSpliceCards model={model} shown={shown} {...controls} />
        ) : (
          <MuffeSpliceDiagram
            model={model}
            shown={shown}
            focusedId={focusedId}
            onFocus={setFocusedId}
            {...controls}
          />
        )}
        <MuffeReserveAccordion
          reserves={model.reserves}
          muffeLabel={model.muffeLabel}
          isOpen={isReserveOpen}
          onToggle={setIsReserveOpen}
        />
      </>
    );
  }

  return (
    <section id="field-splices" className="splice-workbench" data-theme={isVan ? 'dark' : undefined}>
      <WorkbenchHeader
        model={model}
        progress={isPage ? object.progress.percent : undefined}
        isReadOnly={handed.isReadOnly}
        view={view}
        onView={chooseView}
        isVan={isVan}
        onVan={toggleVan}
        onReserves={openReserves}
        adminHref={adminHref}
      >
        {model.allAssignments.length > 0 && !model.legacyFallback && (
          <SpliceFilter summary={model.summary} shown={shown} />
        )}
      </WorkbenchHeader>
      <RefusedSplices work={work} />
      {drawSplices()}
    </section>
  );
}

/** Ignores further clicks while a splice is being stored, so that it is recorded only once. */
function useOneAtATime(complete: SpliceControls['onComplete']): SpliceControls['onComplete'] {
  const underWay = useRef(new Set<string>());
  return useCallback(
    async (row: SpliceRow, showStored: () => Promise<void>) => {
      if (underWay.current.has(row.id)) return;
      underWay.current.add(row.id);
      await complete(row, showStored).finally(() => underWay.current.delete(row.id));
    },
    [complete],
  );
}
