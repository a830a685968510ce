import { Eye } from 'lucide-react';
import { useMemo, useState } from 'react';
import type { PreviewModel } from '../../core/contracts/importPreview.ts';
import { joinMuffe } from '../../core/display/joinMuffe.ts';
import { FilterTabs } from '../../core/ui/FilterTabs.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import type { ShowInPdf } from '../pdf/PdfFocusTarget.ts';
import { EvsMap } from './EvsMap.tsx';
import { indexSplices } from './indexSplices.ts';
import { KvzMap } from './KvzMap.tsx';
import { MuffeMap } from './MuffeMap.tsx';
import { PopMap } from './PopMap.tsx';
import './spliceMap.css';

interface Props {
  readonly model: PreviewModel;
  readonly onShowInPdf: ShowInPdf | undefined;
}

type View = 'muffe' | 'pop' | 'evs' | 'kvz';

/** Shows the splices of the future project, one object at a time. */
export function SpliceMapStep({ model, onShowInPdf }: Props) {
  const { t } = useTexts();
  const index = useMemo(() => indexSplices(model), [model]);
  const [view, setView] = useState<View>('muffe');
  const [chosen, setChosen] = useState<Partial<Record<View, string>>>({});
  const pick = <Item,>(items: readonly Item[], of: View, keyOf: (item: Item) => string) =>
    items.find((item) => keyOf(item) === chosen[of]) ?? items[0];
  const muffePlan = pick(model.muffePlans, 'muffe', ({ muffeKey }) => muffeKey);
  const popPlan = pick(model.popPlans, 'pop', ({ popKey }) => popKey);
  const evs = pick(model.evsUnits, 'evs', ({ number }) => String(number));
  const kvz = pick(model.kvzs, 'kvz', ({ key }) => key);

  const options: Readonly<Record<View, () => readonly (readonly [value: string, label: string])[]>> = {
    muffe: () =>
      model.muffePlans.map((plan) => [
        plan.muffeKey,
        `${joinMuffe(plan.schachtNumber, plan.muffeDesignation)} — ${t(`projectImport.preview.roles.${plan.role}`)}`,
      ]),
    pop: () =>
      model.popPlans.map(({ popKey, popDesignation, popAddress }) => [
        popKey,
        [popDesignation, popAddress].filter(Boolean).join(' — '),
      ]),
    evs: () =>
      model.evsUnits.map(({ number, occupiedCount, totalPositions, cableHints }) => [
        String(number),
        [`EVS ${number} (${occupiedCount}/${totalPositions})`, cableHints.join(', ')]
          .filter(Boolean)
          .join(' — '),
      ]),
    kvz: () =>
      model.kvzs.map((cabinet) => [
        cabinet.key,
        `${cabinet.number} — ${cabinet.address} (${cabinet.incomingCableDesignation})`,
      ]),
  };
  const shownKey = {
    muffe: muffePlan?.muffeKey,
    pop: popPlan?.popKey,
    evs: evs && String(evs.number),
    kvz: kvz?.key,
  }[view];

  return (
    <>
      <div className="import-map-head">
        <div className="heading">
          <h2>{t('projectImport.spliceMap.heading')}</h2>
          <span className="badge">
            <Eye size={16} aria-hidden /> Read-only
          </span>
        </div>
        <FilterTabs
          label={t('projectImport.spliceMap.selectorKind')}
          items={(['muffe', 'pop', 'evs', 'kvz'] as const).map((value) => ({
            value,
            label: t(`projectImport.spliceMap.kinds.${value}`),
          }))}
          value={view}
          onChange={setView}
        />
        <label>
          {t('projectImport.spliceMap.selectorObject')}
          <select
            value={shownKey ?? ''}
            onChange={({ target }) => setChosen({ ...chosen, [view]: target.value })}
          >
            {options[view]().map(([value, label]) => (
              <option key={value} value={value}>
                {label}
              </option>
            ))}
          </select>
        </label>
      </div>
      {view === 'muffe' && muffePlan && <MuffeMap plan={muffePlan} onShowInPdf={onShowInPdf} />}
      {view === 'pop' && popPlan && <PopMap key={popPlan.popKey} plan={popPlan} />}
      {view === 'evs' && evs && <EvsMap evs={evs} />}
      {view === 'kvz' && kvz && (
        <KvzMap kvz={kvz} index={index} popPlan={popPlan} onShowInPdf={onShowInPdf} />
      )}
      <p className="soft">{t('projectImport.spliceMap.readOnlyNote')}</p>
    </>
  );
}
