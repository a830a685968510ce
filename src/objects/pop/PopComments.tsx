import { keepPreviousData, useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { apiPath, joinPaths } from '../../core/api/apiPath.ts';
import type { User } from '../../core/contracts/accounts.ts';
import { CommentPanel } from '../../editing/comments/CommentPanel.tsx';
import type { AskedScope, CommentScope } from '../../editing/comments/useCommentDraft.ts';
import { useFibreWrite } from '../../editing/writing/useFibreWrite.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { addPopComment, popCommentsQuery } from './addPopComment.ts';
import { type PopPlace, popPath } from './popPath.ts';

interface Props {
  readonly pop: PopPlace;
  readonly user: User;
  /** The splices on the screen, which the user can comment on. */
  readonly scopes?: readonly CommentScope[];
  readonly askedScope: AskedScope | undefined;
}

const NO_SCOPES: readonly CommentScope[] = [];

/** The comments on a POP and its splices. */
export function PopComments({ pop, user, scopes = NO_SCOPES, askedScope }: Props) {
  const { t } = useTexts();
  const write = useFibreWrite();
  const path = joinPaths(popPath(pop), apiPath`/comments`);
  const [page, setPage] = useState(1);
  const comments = useQuery({ ...popCommentsQuery(pop, page), placeholderData: keepPreviousData });

  /** Names a splice that a comment is about. A splice that isn't on the screen gets a general name. */
  function nameSplice(assignmentId: string): CommentScope {
    const known = [...scopes, askedScope].find((scope) => scope?.value === assignmentId);
    return known ?? { value: assignmentId, label: t('pop.assignmentComment') };
  }
  return (
    <CommentPanel
      objectId={pop.id}
      user={user}
      scopes={scopes}
      askedScope={askedScope}
      scopeOf={({ assignmentId }) => (assignmentId === null ? undefined : nameSplice(assignmentId))}
      path={path}
      comments={comments}
      page={page}
      onPage={setPage}
      write={write}
      add={(text, scope) => addPopComment(pop, user.id, { text, assignmentId: scope || null })}
    />
  );
}
