import { keepPreviousData, useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { apiPath, joinPaths } from '../../core/api/apiPath.ts';
import type { User } from '../../core/contracts/accounts.ts';
import { MuffeChecklistCode } from '../../core/contracts/enumerations.ts';
import type { Muffe, MuffeComment } from '../../core/contracts/muffe.ts';
import { nameCableText } from '../../core/display/nameCableText.ts';
import { useProjectCables } from '../../editing/cables/useProjectCables.ts';
import { CommentPanel } from '../../editing/comments/CommentPanel.tsx';
import type { CommentScope } from '../../editing/comments/useCommentDraft.ts';
import { useAskedScope } from '../../editing/comments/useNavigateToComments.ts';
import { useServerWrite } from '../../editing/writing/useServerWrite.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { addMuffeComment, readMuffeScope } from './addMuffeComment.ts';
import { muffeCommentsQuery } from './muffeCommentsQuery.ts';
import { muffePath } from './muffePath.ts';
import { nameDirection } from './nameDirection.ts';
import { nameMuffeItem } from './nameMuffeItem.ts';
import { useMuffeWorks } from './useMuffeWorks.ts';

interface Props {
  readonly muffe: Muffe;
  readonly user: User;
}

/** The comments on a closure, and on its checklist items, directions and splices. */
export function MuffeComments({ muffe, user }: Props) {
  const { t } = useTexts();
  const write = useServerWrite('closureComment');
  const path = joinPaths(muffePath(muffe), apiPath`/comments`);
  const [page, setPage] = useState(1);
  const comments = useQuery({
    ...muffeCommentsQuery(path, page),
    refetchInterval: 30_000,
    placeholderData: keepPreviousData,
  });
  const works = useMuffeWorks(muffe, 1);
  const cables = useProjectCables(muffe.projectId);
  const scopes: readonly CommentScope[] = [
    ...MuffeChecklistCode.options.map((code) => ({
      value: `checklist:${code}`,
      label: nameMuffeItem(muffe, code),
    })),
    ...(works.data?.items ?? []).map((work) => ({
      value: `work:${work.id}`,
      label: nameDirection(work, cables),
    })),
  ];
  const askedScope = useAskedScope(scopes);

  function scopeOf(comment: MuffeComment): CommentScope | undefined {
    const { workLabel, workId, assignmentId, checklistCode } = comment;
    const value = readMuffeScope(comment);
    if (value === '') return undefined;
    if (workLabel) {
      const cableId = works.data?.items.find(({ id }) => id === workId)?.connectionId;
      return { value, label: nameCableText(workLabel, cables, cableId) };
    }
    if (assignmentId) return { value, label: t('reziz.spliceTask') };
    return { value, label: checklistCode ? nameMuffeItem(muffe, checklistCode) : t('generalComment') };
  }

  return (
    <CommentPanel
      objectId={muffe.id}
      user={user}
      scopes={scopes}
      askedScope={askedScope}
      scopeOf={scopeOf}
      path={path}
      comments={comments}
      page={page}
      onPage={setPage}
      write={write}
      add={(text, scope) => addMuffeComment(path, user.id, text, scope)}
    />
  );
}
