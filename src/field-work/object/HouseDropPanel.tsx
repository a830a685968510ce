import { nameObject } from '../../core/display/nameObject.ts';
import { useTexts } from '../../translations/useTexts.ts';
import type { ObjectWork } from './ObjectWork.ts';

interface Props {
  readonly work: ObjectWork;
  /** Lists where the fibres of each house go. */
  readonly withDrops?: boolean;
}

/** What is documented of a house distribution; nothing is spliced by plan there. */
export function HouseDropPanel({ work, withDrops = false }: Props) {
  const { t } = useTexts();
  const { object, snapshot } = work;
  const drops = object.houseDropDocumentation ?? snapshot.houseDropDocumentation ?? [];
  const note = snapshot.schacht?.note;
  return (
    <section className="panel">
      <h2>{t('houseDistribution.documentationTitle')}</h2>
      <small>{t('houseDistribution.documentationHint')}</small>
      {note && <p>{note}</p>}
      {withDrops && drops.length > 0 && (
        <ul className="rows">
          {drops.map(({ id, sourceCable, sourceTube, fibers, targetLabel }) => (
            <li key={id}>
              {nameObject({ label: sourceCable })} · HK-Bd {sourceTube} ({fibers} Fs) → {targetLabel}
            </li>
          ))}
        </ul>
      )}
    </section>
  );
}
