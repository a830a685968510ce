import { keepPreviousData, useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { apiPath, joinPaths } from '../../core/api/apiPath.ts';
import type { User } from '../../core/contracts/accounts.ts';
import { KvzChecklistCode } from '../../core/contracts/enumerations.ts';
import type { KvzDetail } from '../../core/contracts/kvz.ts';
import { CommentPanel } from '../../editing/comments/CommentPanel.tsx';
import { useAskedScope } from '../../editing/comments/useNavigateToComments.ts';
import { useServerWrite } from '../../editing/writing/useServerWrite.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { addKvzComment } from './addKvzComment.ts';
import { kvzCommentsQuery } from './kvzCommentsQuery.ts';
import { kvzPath } from './kvzPath.ts';

interface Props {
  readonly kvz: KvzDetail;
  readonly user: User;
}

/** The comments on a cabinet and its checklist items. The address can preselect the item for the next comment. */
export function KvzComments({ kvz, user }: Props) {
  const { t } = useTexts();
  const write = useServerWrite('project');
  const path = joinPaths(kvzPath(kvz), apiPath`/comments`);
  const [page, setPage] = useState(1);
  const comments = useQuery({
    ...kvzCommentsQuery(path, page),
    refetchInterval: 30_000,
    placeholderData: keepPreviousData,
  });
  const scopes = KvzChecklistCode.options.map((value) => ({ value, label: t(`checklist.${value}`) }));
  const askedScope = useAskedScope(scopes);
  return (
    <CommentPanel
      objectId={kvz.id}
      user={user}
      scopes={scopes}
      askedScope={askedScope}
      scopeOf={({ item }) => (item ? { value: item.code, label: t(`checklist.${item.code}`) } : undefined)}
      path={path}
      comments={comments}
      page={page}
      onPage={setPage}
      write={write}
      add={(text, scope) =>
        addKvzComment(path, user.id, { text, itemCode: KvzChecklistCode.safeParse(scope).data ?? null })
      }
    />
  );
}
