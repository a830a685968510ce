import type { QualityReport } from '../../core/contracts/referenceData.ts';
import { useTexts } from '../../translations/useTexts.ts';

interface Props {
  readonly report: QualityReport;
  readonly pageCount: number;
  /** The only type of object to show. Empty for all types. */
  readonly objectType: string;
}

/** Shows the quality of an analysis for each type of object. Types that no user has checked have no rates. */
export function QualitySummary({ report, pageCount, objectType }: Props) {
  const { t, locale } = useTexts();
  const { status, checkedPages, confirmedCount, results } = report;
  const percent = new Intl.NumberFormat(locale, {
    style: 'percent',
    minimumFractionDigits: 1,
    maximumFractionDigits: 1,
  });
  const formatRate = (rate: number | null) => (rate === null ? '—' : percent.format(rate));
  const shown = results.filter((result) => objectType === '' || result.objectType === objectType);
  return (
    <section className="panel stack quality-summary">
      <span className="badge">{t(`reference.states.${status}`)}</span>
      <p>
        {t('reference.covered', {
          pages: checkedPages.join(', ') || '—',
          total: pageCount,
          count: confirmedCount,
        })}
      </p>
      {shown.length > 0 && (
        <table>
          <thead>
            <tr>
              {(['tp', 'fp', 'fn', 'precision', 'recall', 'f1'] as const).map((name) => (
                <th key={name} scope="col">
                  {t(`reference.${name}`)}
                </th>
              ))}
            </tr>
          </thead>
          {shown.map((result) => (
            <tbody key={result.objectType}>
              <tr>
                <th colSpan={6} scope="rowgroup">
                  {t(`reference.types.${result.objectType}`)}{' '}
                  <small>{t(`reference.states.${result.status}`)}</small>
                </th>
              </tr>
              <tr>
                <td>{result.tp}</td>
                <td>{result.fp}</td>
                <td>{result.fn}</td>
                <td>{formatRate(result.precision)}</td>
                <td>{formatRate(result.recall)}</td>
                <td>{formatRate(result.f1)}</td>
              </tr>
            </tbody>
          ))}
        </table>
      )}
    </section>
  );
}
