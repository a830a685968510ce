import { TriangleAlert } from 'lucide-react';
import type { MaterialsSummary } from '../../core/contracts/materials.ts';
import { formatReading } from '../../core/display/decimals.ts';
import { formatMetres } from '../../core/display/formatMetres.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { levelOfRezizCount } from './drumStock.ts';

interface Props {
  readonly stock: MaterialsSummary;
  readonly chosenCount: number | undefined;
  readonly onChoose: (rezizCount: number) => void;
}

/** An overview of the remaining stock. A click on a fibre count lists its drums. */
export function StockFigures({ stock, chosenCount, onChoose }: Props) {
  const { t, locale } = useTexts();
  const { byRezizCount, cassettes } = stock;
  const unit = t('meterUnit');
  return (
    <div className="stock-figures">
      <section className="panel">
        <h2>{t('materials.kpi.drumsTitle')}</h2>
        {byRezizCount.length === 0 ? (
          <p className="soft">{t('materials.kpi.noDrums')}</p>
        ) : (
          <div className="stock-counts">
            {byRezizCount.map((entry) => {
              const { rezizCount, remainingMeters, activeDrumCount, usedMeters } = entry;
              const level = levelOfRezizCount(entry);
              return (
                <button
                  key={rezizCount}
                  type="button"
                  className={`stock-${level}`}
                  aria-pressed={rezizCount === chosenCount}
                  onClick={() => onChoose(rezizCount)}
                >
                  <span className="stock-count">
                    <b>{rezizCount}F</b>
                    {level !== 'normal' && (
                      <>
                        <TriangleAlert size={18} aria-hidden />
                        <span className="read-out">
                          {t(level === 'low' ? 'materials.lowStock' : 'materials.overdrawn')}
                        </span>
                      </>
                    )}
                  </span>
                  <span>
                    {t('materials.remainingLabel')}: {formatMetres(remainingMeters)}
                  </span>
                  {t('materials.kpi.rezizRowMeta', {
                    active: activeDrumCount,
                    used: formatReading(usedMeters, locale),
                    unit,
                  })
                    .split(' · ')
                    .map((figure) => (
                      <small key={figure}>{figure}</small>
                    ))}
                </button>
              );
            })}
          </div>
        )}
      </section>
      <section className={`panel stock-cassettes ${cassettes.isOverdrawn ? 'stock-overdrawn' : ''}`}>
        <h2>{t('materials.kpi.cassettesTitle')}</h2>
        <b className="stock-large">
          {cassettes.isOverdrawn && <TriangleAlert size={22} aria-hidden />}
          {cassettes.remainingCassettes}
        </b>
        {t('materials.kpi.cassettesSub', {
          received: cassettes.totalReceived,
          kvz: cassettes.usedInKvz,
          muffen: cassettes.usedInMuffen,
        })
          .split(' · ')
          .map((figure) => (
            <small key={figure}>{figure}</small>
          ))}
      </section>
    </div>
  );
}
