import { keepPreviousData, useQuery } from '@tanstack/react-query';
import { Pencil, Trash2 } from 'lucide-react';
import { useState } from 'react';
import type { ApiPath } from '../../core/api/apiPath.ts';
import type { User } from '../../core/contracts/accounts.ts';
import type { KvzComment } from '../../core/contracts/kvz.ts';
import { formatDateTime } from '../../core/display/formatDateTime.ts';
import { ErrorAlert } from '../../core/ui/ErrorAlert.tsx';
import { LoadingIndicator } from '../../core/ui/LoadingIndicator.tsx';
import { Pagination } from '../../core/ui/Pagination.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import { kvzCommentsQuery } from './kvzCommentsQuery.ts';

interface Props {
  readonly path: ApiPath;
  readonly user: User;
  readonly isBusy: boolean;
  readonly onEdit: (comment: KvzComment) => void;
  readonly onRemove: (comment: KvzComment) => void;
}

export function KvzCommentList({ path, user, isBusy, onEdit, onRemove }: Props) {
  const { t, locale } = useTexts();
  const [page, setPage] = useState(1);
  const { data, error, isPending } = useKvzComments(path, page);
  return (
    <>
      {isPending && <LoadingIndicator />}
      <ErrorAlert error={error} />
      {data?.items.length === 0 && <p className="soft">{t('noComments')}</p>}
      <ul className="rows comments">
        {data?.items.map((comment) => (
          <li key={comment.id}>
            <p>
              <b>{comment.author.name}</b>
              <br />
              <small>
                {formatDateTime(comment.updatedAt, locale)} ·{' '}
                {comment.item ? t(`checklist.${comment.item.code}`) : t('generalComment')}
              </small>
            </p>
            <p className="written">{comment.text}</p>
            {(comment.author.id === user.id || user.role === 'ADMIN') && (
              <div className="actions">
                <button type="button" disabled={isBusy} onClick={() => onEdit(comment)}>
                  <Pencil size={20} aria-hidden />
                  {t('editComment')}
                </button>
                <button type="button" disabled={isBusy} onClick={() => onRemove(comment)}>
                  <Trash2 size={20} aria-hidden />
                  {t('deleteComment')}
                </button>
              </div>
            )}
          </li>
        ))}
      </ul>
      {data && <Pagination page={page} total={data.total} onPage={setPage} />}
    </>
  );
}

function useKvzComments(path: ApiPath, page: number) {
  return useQuery({
    ...kvzCommentsQuery(path, page),
    refetchInterval: 30_000,
    placeholderData: keepPreviousData,
  });
}
