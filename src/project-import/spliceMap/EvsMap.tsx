import type { PreviewEvsUnit, PreviewSlot } from '../../core/contracts/importPreview.ts';
import { useTexts } from '../../translations/useTexts.ts';

export function EvsMap({ evs }: { readonly evs: PreviewEvsUnit }) {
  const { t } = useTexts();
  // Also shows positions whose cassette number isn't one of the usual three.
  const cassettes = new Set([1, 2, 3, ...evs.slots.map(({ cassetteNumber }) => cassetteNumber)]);
  return (
    <section className="panel">
      <div className="heading">
        <h3>
          {evs.popDesignation} · EVS {evs.number}
        </h3>
        <span className="badge">
          {evs.occupiedCount}/{evs.totalPositions}
        </span>
      </div>
      <p className="soft">{t('projectImport.spliceMap.evsHierarchyHint')}</p>
      <div className="import-cassettes">
        {[...cassettes].map((number) => (
          <div key={number}>
            <h4>{t('projectImport.spliceMap.cassette', { number })}</h4>
            <ul>
              {evs.slots
                .filter(({ cassetteNumber }) => cassetteNumber === number)
                .map((slot) => (
                  <Slot key={slot.positionCode} slot={slot} />
                ))}
            </ul>
          </div>
        ))}
      </div>
    </section>
  );
}

function Slot({ slot }: { readonly slot: PreviewSlot }) {
  const { t } = useTexts();
  const { positionCode: code, rezizRangeInCassette: range } = slot;
  const place = t('projectImport.spliceMap.position', { code, range });
  if (!slot.occupied) {
    return (
      <li className="import-free-slot">
        <small>{place}</small>
        {t('projectImport.spliceMap.slotFree')}
      </li>
    );
  }
  const downstream = slot.isReserveDownstream
    ? t('projectImport.spliceMap.downstreamReserve')
    : slot.downstreamLabel && t('projectImport.spliceMap.downstream', { label: slot.downstreamLabel });
  return (
    <li>
      <small>{place}</small>
      <b>
        {slot.cableDesignation} · HK-Bd {slot.tubeNumber}
      </b>
      {downstream && <small>{downstream}</small>}
    </li>
  );
}
