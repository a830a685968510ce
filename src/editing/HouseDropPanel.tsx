import type { ReactNode } from 'react';
import type { HouseDrop } from '../core/contracts/houseDrop.ts';
import type { KnownCable } from '../core/display/cableTwins.ts';
import { nameMentionedCableBesideEnds } from '../core/display/nameMentionedCable.ts';
import { nameTube } from '../core/display/nameTube.ts';
import { useTexts } from '../translations/useTexts.ts';

interface Props {
  /** The note of the manhole. */
  readonly note: string | null | undefined;
  /** Which fibres lead to each house. */
  readonly drops?: readonly HouseDrop[];
  /** All cables at the closure, to name those that `drops` mentions. */
  readonly cables?: readonly KnownCable[];
  readonly children?: ReactNode;
}

/** Shows what is documented about a house distribution, which has no planned splices. */
export function HouseDropPanel({ note, drops = [], cables = [], children }: Props) {
  const { t } = useTexts();
  return (
    <section className="panel">
      <h2>{t('houseDistribution.documentationTitle')}</h2>
      <small>{t('houseDistribution.documentationHint')}</small>
      {note && (
        <p>
          {t('network.schachtNote')}: {note}
        </p>
      )}
      {drops.length > 0 && (
        <>
          <h3>{t('houseDistribution.rezizDistribution')}</h3>
          <ul className="rows">
            {drops.map((drop) => (
              <li key={drop.id}>
                {nameMentionedCableBesideEnds({ label: drop.sourceCable }, cables)} ·{' '}
                {nameTube(drop.sourceTube, undefined, 'source')} ({drop.fibers} Fs) → {drop.targetLabel}
                {drop.note && ` · ${drop.note}`}
              </li>
            ))}
          </ul>
        </>
      )}
      {children}
    </section>
  );
}
