import { useQuery } from '@tanstack/react-query';
import { apiPath } from '../../../core/api/apiPath.ts';
import { queryKeys } from '../../../core/api/queryKeys.ts';
import { readQuery } from '../../../core/api/readQuery.ts';
import { WorkSummary } from '../../../core/contracts/work.ts';
import { QueryState } from '../../../core/ui/QueryState.tsx';
import { LatestComments } from '../../../editing/comments/LatestComments.tsx';
import { useTexts } from '../../../translations/useTexts.ts';

const CommentedWork = WorkSummary.pick({ comments: true, objects: true });

/** The latest comments on the objects of a project. */
export function ProjectComments({ projectId }: { readonly projectId: string }) {
  const { t } = useTexts();
  const query = useQuery(
    readQuery(
      queryKeys.projectComments(projectId),
      apiPath`/projects/${projectId}/work?summary=true`,
      CommentedWork,
      { lists: ['comments', 'objects'] },
    ),
  );
  return (
    <section className="panel">
      <h2>{t('comments')}</h2>
      <p className="soft">{t('ui339.commentScope')}</p>
      {query.data?.comments.length === 0 && <p className="soft">{t('noComments')}</p>}
      {query.data && (
        <LatestComments projectId={projectId} comments={query.data.comments} listed={query.data.objects} />
      )}
      <QueryState query={query} />
    </section>
  );
}
