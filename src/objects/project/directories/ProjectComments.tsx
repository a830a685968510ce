import { useQuery } from '@tanstack/react-query';
import { apiPath } from '../../../core/api/apiPath.ts';
import { queryKeys } from '../../../core/api/queryKeys.ts';
import { readQuery } from '../../../core/api/readQuery.ts';
import { WorkSummary } from '../../../core/contracts/work.ts';
import { formatDateTime } from '../../../core/display/formatDateTime.ts';
import { QueryState } from '../../../core/ui/QueryState.tsx';
import { useTexts } from '../../../translations/useTexts.ts';

const LatestComments = WorkSummary.pick({ comments: true });

/** The latest comments on the objects of a project. */
export function ProjectComments({ projectId }: { readonly projectId: string }) {
  const { t, locale } = useTexts();
  const query = useQuery(
    readQuery(
      queryKeys.projectComments(projectId),
      apiPath`/projects/${projectId}/work?summary=true`,
      LatestComments,
    ),
  );
  return (
    <section className="panel">
      <h2>{t('comments')}</h2>
      <p className="soft">{t('ui339.commentScope')}</p>
      {query.data?.comments.length === 0 && <p className="soft">{t('noComments')}</p>}
      <ul className="rows comments">
        {query.data?.comments.map(({ id, author, createdAt, text }) => (
          <li key={id} className="v-comment">
            <p>
              <b>{author.name}</b>
              <br />
              <small>{formatDateTime(createdAt, locale)}</small>
            </p>
            <p className="written">{text}</p>
          </li>
        ))}
      </ul>
      <QueryState query={query} />
    </section>
  );
}
