import type { PreviewKvz, PreviewPopPlan } from '../../core/contracts/importPreview.ts';
import { joinMuffe } from '../../core/display/joinMuffe.ts';
import { ColoredName } from '../../core/ui/ColoredName.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import type { ShowInPdf } from '../pdf/PdfFocusTarget.ts';
import { ShowInPdfButton } from '../pdf/ShowInPdfButton.tsx';
import { KnownColorDot } from '../shared/KnownColorDot.tsx';
import type { SpliceIndex } from './indexSplices.ts';
import { SpliceRow } from './SpliceRow.tsx';
import { TubeName } from './TubeName.tsx';

interface Props {
  readonly kvz: PreviewKvz;
  readonly index: SpliceIndex;
  /** The splices at the POP, for a cabinet that the POP feeds directly. */
  readonly popPlan: PreviewPopPlan | undefined;
  readonly onShowInPdf: ShowInPdf | undefined;
}

/** Shows the splices that feed a cabinet. They are all upstream, since a cabinet itself contains none. */
export function KvzMap({ kvz, index, popPlan, onShowInPdf }: Props) {
  const { t } = useTexts();
  const cable = index.cableByKey.get(kvz.incomingCableKey);
  return (
    <section className="panel">
      <div className="heading">
        <h3>{kvz.number}</h3>
        <span className="badge">
          {t('projectImport.preview.plannedCassettes')}: {kvz.plannedCassettes}
        </span>
        <ShowInPdfButton source={kvz} label={kvz.number} onShowInPdf={onShowInPdf} />
      </div>
      <p className="soft">{kvz.address}</p>
      <p className="soft">{t('projectImport.spliceMap.kvzNoSpliceInCabinet')}</p>
      {cable && (
        <p>
          <ColoredName mark={<KnownColorDot color={cable.cableColor} />}>
            <b>{cable.cableDesignation}</b> ({cable.rezizCount}F · {cable.ductSpecRaw ?? '—'})
          </ColoredName>
        </p>
      )}
      {kvz.isDirectFromPop && <p className="done-note">{t('projectImport.spliceMap.kvzDirectBanner')}</p>}
      <ul className="import-splices">
        {kvz.isDirectFromPop ? (
          <PopSplices cableKey={kvz.incomingCableKey} popPlan={popPlan} />
        ) : (
          index.splicesByTargetCable.get(kvz.incomingCableKey)?.map(({ plan, splice }) => (
            <SpliceRow
              key={`${plan.muffeKey} ${splice.key}`}
              from={
                <>
                  <small>{joinMuffe(plan.schachtNumber, plan.muffeDesignation)} · </small>
                  <TubeName cable={splice.sourceCableDesignation} tube={splice.sourceTube} />
                </>
              }
              to={
                <>
                  <TubeName cable={splice.targetCableDesignation} tube={splice.targetTube} isOutgoing /> →{' '}
                  {kvz.number}
                </>
              }
            />
          ))
        )}
      </ul>
    </section>
  );
}

interface PopSplicesProps {
  readonly cableKey: string;
  readonly popPlan: PreviewPopPlan | undefined;
}

function PopSplices({ cableKey, popPlan }: PopSplicesProps) {
  const { t } = useTexts();
  return popPlan?.assignments
    .filter(({ sourceCableKey }) => sourceCableKey === cableKey)
    .map((splice) => (
      <SpliceRow
        key={splice.key}
        from={`EVS ${splice.evsNumber} · C${splice.cassetteNumber}/${splice.positionCode}`}
        to={
          <>
            <TubeName cable={splice.sourceCableDesignation} tube={splice.sourceTube} />
            {splice.isReserveDownstream && ` (${t('projectImport.spliceMap.reserveTag')})`}
          </>
        }
      />
    ));
}
