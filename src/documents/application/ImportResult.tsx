import { Link } from 'react-router';
import type { ImportApplication } from '../../core/contracts/importApplication.ts';
import { formatDateTime } from '../../core/display/formatDateTime.ts';
import { FactList } from '../../core/ui/FactList.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import { nameKind } from './describeValues.ts';

interface Props {
  readonly projectId: string;
  readonly application: ImportApplication['application'];
}

/** Shows how many objects an applied import has created, linked or updated. */
export function ImportResult({ projectId, application }: Props) {
  const { t, tFirst, locale } = useTexts();
  const { status, appliedAt, result } = application;
  if (status !== 'APPLIED' || !result) return null;
  const facts = Object.entries(result.counts).map(([key, count]): [string, number] => {
    const [outcome = '', kind = ''] = key.split(':');
    return [`${tFirst([`importApplication.${outcome}`]) ?? outcome} · ${nameKind(kind)}`, count];
  });
  return (
    <section className="panel">
      <h2>{t('importApplication.steps.6')}</h2>
      <p role="status" className="done-note">
        {t('importApplication.completed', { date: formatDateTime(appliedAt, locale) })}
      </p>
      <FactList facts={facts} />
      <p className="soft">{t('importApplication.noExecution')}</p>
      <div className="actions">
        <Link className="button primary" to={`/projects/${projectId}`}>
          {t('importApplication.openProject')}
        </Link>
      </div>
    </section>
  );
}
