import { useMemo } from 'react';
import type { PreviewMuffeAssignment, PreviewMuffePlan } from '../../core/contracts/importPreview.ts';
import { joinMuffe } from '../../core/display/joinMuffe.ts';
import { ColoredName } from '../../core/ui/ColoredName.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import type { ShowInPdf } from '../pdf/PdfFocusTarget.ts';
import { ShowInPdfButton } from '../pdf/ShowInPdfButton.tsx';
import { KnownColorDot } from '../shared/KnownColorDot.tsx';
import { orderMuffePlan } from './orderSplices.ts';
import { ReserveRow } from './ReserveRow.tsx';
import { SpliceRow } from './SpliceRow.tsx';
import { TubeName } from './TubeName.tsx';

interface Props {
  readonly plan: PreviewMuffePlan;
  readonly onShowInPdf: ShowInPdf | undefined;
}

export function MuffeMap({ plan, onShowInPdf }: Props) {
  const { t } = useTexts();
  const { houseDrops, splices, reserves } = useMemo(() => orderMuffePlan(plan), [plan]);
  const isTransit = plan.role === 'TRANSIT_1_TO_1';
  return (
    <section className="panel">
      <div className="heading">
        <h3>{joinMuffe(plan.schachtNumber, plan.muffeDesignation)}</h3>
        <span className="badge">{t(`projectImport.preview.roles.${plan.role}`)}</span>
      </div>
      <p className="soft">{plan.schachtAddress}</p>
      <CableColumns plan={plan} />
      {houseDrops.length > 0 && (
        <>
          <div className="heading">
            <h4>{t('projectImport.spliceMap.houseDropSection')}</h4>
            <span className="badge">{t('projectImport.spliceMap.houseDropBadge')}</span>
          </div>
          <p className="soft">{t('projectImport.spliceMap.houseDropHint')}</p>
          <ul className="import-splices">
            {houseDrops.map((drop) => (
              <SpliceRow
                key={drop.key}
                from={<TubeName cable={drop.sourceCableDesignation} tube={drop.sourceTube} />}
                to={
                  <>
                    <span className="badge">HOUSE_DROP</span> {drop.houseDropDescription || drop.targetLabel}
                  </>
                }
              />
            ))}
          </ul>
        </>
      )}
      {splices.length > 0 && (
        <>
          <h4>
            {t(`projectImport.spliceMap.${isTransit ? 'transitSplices' : 'requiredSplices'}`)} (
            {splices.length})
          </h4>
          <ul className="import-splices">
            {splices.map((splice) => (
              <TubeSplice key={splice.key} splice={splice} onShowInPdf={onShowInPdf} />
            ))}
          </ul>
        </>
      )}
      <h4>
        {t('projectImport.spliceMap.reservesSection')} ({reserves.length})
      </h4>
      {reserves.length === 0 && <p className="soft">{t('projectImport.spliceMap.noReserves')}</p>}
      <ul className="import-splices">
        {reserves.map((reserve) => (
          <ReserveRow key={reserve.key} reserve={reserve} isDetailed />
        ))}
      </ul>
    </section>
  );
}

function CableColumns({ plan: { cables, role } }: { readonly plan: PreviewMuffePlan }) {
  const { t } = useTexts();
  const incoming = cables.filter((cable) => cable.role === 'INCOMING');
  const outgoing = cables.filter((cable) => cable.role === 'OUTGOING');
  return (
    <div className="import-cable-columns">
      <div>
        <h4>{t('projectImport.spliceMap.incomingCables')}</h4>
        <ul>
          {incoming.map((cable) => (
            <li key={cable.cableKey}>
              <ColoredName mark={<KnownColorDot color={cable.cableColor} />}>
                {cable.cableDesignation} · {cable.ductSpecRaw ?? '—'} · {cable.rezizCount}F
              </ColoredName>
            </li>
          ))}
        </ul>
      </div>
      <div>
        <h4>{t('projectImport.spliceMap.outgoingCables')}</h4>
        {outgoing.length === 0 && (
          <p className="soft">
            {role === 'HOUSE_DISTRIBUTION' ? t('projectImport.spliceMap.houseDropHint') : '—'}
          </p>
        )}
        <ul>
          {outgoing.map((cable) => (
            <li key={cable.cableKey}>
              <ColoredName mark={<KnownColorDot color={cable.cableColor} />}>
                {cable.cableDesignation} → {cable.endBLabel} ({cable.ductSpecRaw ?? '—'})
              </ColoredName>
            </li>
          ))}
        </ul>
      </div>
    </div>
  );
}

interface TubeSpliceProps {
  readonly splice: PreviewMuffeAssignment;
  readonly onShowInPdf: ShowInPdf | undefined;
}

function TubeSplice({ splice, onShowInPdf }: TubeSpliceProps) {
  const { sourceCableDesignation: source, sourceTube, targetLabel } = splice;
  const label = targetLabel
    ? `${targetLabel} (${source} HK-Bd ${sourceTube})`
    : `${source} HK-Bd ${sourceTube}`;
  return (
    <SpliceRow
      from={<TubeName color={splice.sourceCableColor} cable={source} tube={sourceTube} />}
      to={
        <>
          <TubeName
            color={splice.targetCableColor}
            cable={splice.targetCableDesignation}
            tube={splice.targetTube}
            isOutgoing={!splice.isTransit}
          />
          {targetLabel && ` → ${targetLabel}`}
        </>
      }
      action={<ShowInPdfButton source={splice} label={label} onShowInPdf={onShowInPdf} />}
    />
  );
}
