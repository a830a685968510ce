import type { ReactNode } from 'react';
import { Link } from 'react-router';
import { formatMetres } from '../../core/display/formatMetres.ts';
import { nameCable } from '../../core/display/nameCable.ts';
import { nameSplicedCable } from '../../core/display/nameSplicedCable.ts';
import { nameSplicedTube } from '../../core/display/nameSplicedTube.ts';
import { sortCables } from '../../core/display/sortCables.ts';
import { LatestComments } from '../../editing/comments/LatestComments.tsx';
import { nameAction } from '../../editing/history/nameAction.ts';
import type { StoredPackage } from '../../offline/offlineTypes.ts';
import { useTexts } from '../../translations/useTexts.ts';

// Plain lists of what a package contains besides its objects.

interface Props {
  readonly stored: StoredPackage;
}

export function PackageCables({ stored }: Props) {
  return (
    <RecordList
      rows={sortCables(stored.cables).map((cable) => ({
        id: cable.id,
        to: `/projects/${stored.project.id}/cables/${cable.id}`,
        content: (
          <>
            <span className="grow">{nameCable(cable, stored.cables)}</span>
            <b>{formatMetres(cable.calculatedLength) || '—'}</b>
          </>
        ),
      }))}
    />
  );
}

export function PackageSplices({ stored }: Props) {
  const rows = stored.objects.flatMap(({ id: objectId, assignments = [] }) =>
    assignments.map((assignment) => ({
      id: `${objectId}/${assignment.id}`,
      to: `/projects/${stored.project.id}/splices/${assignment.id}`,
      content: (
        <span>
          {nameSplicedCable(assignment, 'source', stored.cables)} ·{' '}
          <span className="tube-name">{nameSplicedTube(assignment, 'source', stored.cables)}</span>
        </span>
      ),
    })),
  );
  return <RecordList rows={rows} />;
}

export function PackageComments({ stored }: Props) {
  const { t } = useTexts();
  if (stored.comments.length === 0) return <p role="status">{t('ui339.empty')}</p>;
  // Comments of objects that were fetched later are at the end of the package's list.
  const newestFirst = stored.comments.toSorted((a, b) => b.createdAt.localeCompare(a.createdAt));
  return (
    <section className="panel">
      <LatestComments projectId={stored.project.id} comments={newestFirst} listed={stored.objects} />
    </section>
  );
}

export function PackageActivity({ stored }: Props) {
  const { t } = useTexts();
  return (
    <RecordList
      rows={stored.activity.map(({ id, actor, action }) => ({
        id,
        content: `${actor.name} · ${nameAction(action, t('work.changed'))}`,
      }))}
    />
  );
}

interface Row {
  readonly id: string;
  readonly to?: string;
  readonly content: ReactNode;
}

function RecordList({ rows }: { readonly rows: readonly Row[] }) {
  const { t } = useTexts();
  if (rows.length === 0) return <p role="status">{t('ui339.empty')}</p>;
  return (
    <ul className="panel rows">
      {rows.map(({ id, to, content }) => (
        <li key={id}>
          {to ? (
            <Link className="grow row-link" to={to}>
              {content}
            </Link>
          ) : (
            content
          )}
        </li>
      ))}
    </ul>
  );
}
