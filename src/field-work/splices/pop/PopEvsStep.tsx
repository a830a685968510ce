import { useRef, useState } from 'react';
import type { FieldPlan, PackageCable } from '../../../core/contracts/offlinePackage.ts';
import { nameSplicedCable } from '../../../core/display/nameSplicedCable.ts';
import { nameSplicedTube } from '../../../core/display/nameSplicedTube.ts';
import { useTexts } from '../../../translations/useTexts.ts';
import type { PopSpliceRow } from './buildPopSpliceRows.ts';
import { countConfirmed, PopProgress, PopStateBadge } from './PopProgress.tsx';

interface Props {
  readonly evs: number;
  readonly popId: string;
  readonly rows: readonly PopSpliceRow[];
  readonly cables: readonly PackageCable[];
  readonly freePositions: FieldPlan['freePositions'];
  readonly onSelect: (assignmentId: string) => void;
}

const cassettes = [1, 2, 3] as const;
const positions = [
  { code: 'A', fibres: '1–12' },
  { code: 'B', fibres: '13–24' },
] as const;

/** One EVS: three cassettes with two positions each. */
export function PopEvsStep({ evs, popId, rows, cables, freePositions = [], onSelect }: Props) {
  const { t } = useTexts();
  const [active, setActive] = useState<number>(1);
  const sections = useRef(new Map<number, HTMLDetailsElement>());
  const rowsIn = (cassette: number) => rows.filter((row) => row.cassette === cassette);
  const count = (here: readonly PopSpliceRow[]) => `${countConfirmed(here)}/${here.length} HK-Bd`;

  function show(cassette: number) {
    setActive(cassette);
    const section = sections.current.get(cassette);
    if (!section) return;
    section.open = true;
    section.scrollIntoView({ block: 'nearest' });
  }

  return (
    <div className="step">
      <PopProgress rows={rows} />
      <nav className="cassette-tabs" aria-label={t('fieldPlan.cassette')}>
        {cassettes.map((cassette) => {
          const here = rowsIn(cassette);
          return (
            <button
              key={cassette}
              type="button"
              aria-pressed={cassette === active}
              onClick={() => show(cassette)}
            >
              <b>
                {t('fieldPlan.cassette')} {cassette}
              </b>
              <small>{count(here)}</small>
              <span className="v-progress" aria-hidden>
                <progress max={Math.max(1, here.length)} value={countConfirmed(here)} />
              </span>
            </button>
          );
        })}
      </nav>
      {cassettes.map((cassette) => {
        const here = rowsIn(cassette);
        return (
          <details
            key={cassette}
            id={`pop-cassette-${popId}-${cassette}`}
            className="fold"
            open={here.length > 0 || cassette === active}
            ref={(section) => {
              if (section) sections.current.set(cassette, section);
            }}
          >
            <summary>
              {t('fieldPlan.cassette')} {cassette} ·{' '}
              {here.length > 0 ? count(here) : t('popVisual.noPlanned')}
            </summary>
            {positions.map(({ code, fibres }) => {
              const placed = here.filter(({ position }) => position === code);
              const isFree = freePositions.some(
                (free) => free.evs === evs && free.cassette === cassette && free.side === code,
              );
              return (
                <div key={code} className="splice-position">
                  <h3>
                    {code} · {fibres}
                  </h3>
                  {placed.map(({ id, raw, state }) => (
                    <button key={id} type="button" onClick={() => onSelect(id)}>
                      <span>
                        {nameSplicedCable(raw, 'source', cables)} ·{' '}
                        <span className="tube-name">{nameSplicedTube(raw, 'source', cables)}</span>
                      </span>
                      <PopStateBadge state={state} />
                    </button>
                  ))}
                  {placed.length === 0 && (
                    <p className="soft">{t(isFree ? 'fieldPlan.free' : 'fieldPlan.unknown')}</p>
                  )}
                </div>
              );
            })}
          </details>
        );
      })}
    </div>
  );
}
