import { type ReactNode, useMemo, useState } from 'react';
import type { PreviewPopPlan } from '../../core/contracts/importPreview.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { orderPopPlan } from './orderSplices.ts';
import { ReserveRow } from './ReserveRow.tsx';
import { SpliceRow } from './SpliceRow.tsx';
import { TubeName } from './TubeName.tsx';

export function PopMap({ plan }: { readonly plan: PreviewPopPlan }) {
  const { t } = useTexts();
  const { reserves, assignments, cables } = useMemo(() => orderPopPlan(plan), [plan]);
  const [cable, setCable] = useState('');
  const required = t('projectImport.spliceMap.requiredSplices');
  const reserved = t('projectImport.spliceMap.reservesSection');
  return (
    <>
      <section className="panel">
        <h3>{[plan.popDesignation, plan.popAddress].filter(Boolean).join(' — ')}</h3>
        <p className="soft">{t('projectImport.spliceMap.evsHierarchyHint')}</p>
        <p>
          {required}: <b>{assignments.length}</b> · {reserved}: <b>{reserves.length}</b>
        </p>
        {cables.length > 1 && (
          <label>
            {t('projectImport.spliceMap.filterByCable')}
            <select value={cable} onChange={({ target }) => setCable(target.value)}>
              <option value="">{t('projectImport.spliceMap.allCables', { count: cables.length })}</option>
              {cables.map((designation) => (
                <option key={designation}>{designation}</option>
              ))}
            </select>
          </label>
        )}
      </section>
      <StepwiseRows
        key={`reserves ${cable}`}
        title={reserved}
        step={25}
        rows={reserves
          .filter(({ cableDesignation }) => !cable || cableDesignation === cable)
          .map((reserve) => <ReserveRow key={reserve.key} reserve={reserve} />)}
      />
      <StepwiseRows
        key={`assignments ${cable}`}
        title={required}
        step={50}
        rows={assignments
          .filter(({ sourceCableDesignation }) => !cable || sourceCableDesignation === cable)
          .map((splice) => (
            <SpliceRow
              key={splice.key}
              from={`EVS ${splice.evsNumber} · ${t('projectImport.spliceMap.cassette', { number: splice.cassetteNumber })} · ${splice.positionCode}`}
              to={
                <>
                  <TubeName
                    color={splice.sourceCableColor}
                    cable={splice.sourceCableDesignation}
                    tube={splice.sourceTube}
                  />
                  {splice.downstreamLabel && ` (${splice.downstreamLabel})`}
                </>
              }
            />
          ))}
      />
    </>
  );
}

interface StepwiseRowsProps {
  readonly title: string;
  readonly rows: readonly ReactNode[];
  /** The number of rows shown at first, and added with each click. */
  readonly step: number;
}

function StepwiseRows({ title, rows, step }: StepwiseRowsProps) {
  const { t } = useTexts();
  const [count, setCount] = useState(step);
  const total = rows.length;
  const hidden = total - count;
  return (
    <section className="panel">
      <h3>
        {title} ({total})
      </h3>
      <ul className="import-splices">{rows.slice(0, count)}</ul>
      {hidden > 0 && (
        <div className="actions import-more">
          <span>{t('projectImport.spliceMap.showingCount', { shown: count, total })}</span>
          <button type="button" onClick={() => setCount(count + step)}>
            {t('projectImport.spliceMap.showMore', { count: Math.min(step, hidden) })}
          </button>
          <button type="button" onClick={() => setCount(total)}>
            {t('projectImport.spliceMap.showAll', { count: total })}
          </button>
        </div>
      )}
    </section>
  );
}
