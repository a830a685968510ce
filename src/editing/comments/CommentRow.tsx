import { Pencil, Trash2 } from 'lucide-react';
import type { Version } from '../../core/contracts/fields.ts';
import { formatDateTime } from '../../core/display/formatDateTime.ts';
import { focusParentOnUnmount } from '../../core/ui/focusParentOnUnmount.ts';
import { IconButton } from '../../core/ui/IconButton.tsx';
import { useTexts } from '../../translations/useTexts.ts';

export interface ObjectComment {
  readonly id: string;
  readonly text: string;
  readonly version: Version;
  readonly createdAt: string;
  readonly updatedAt?: string;
  readonly author: { readonly id: string; readonly name: string };
}

interface Props {
  readonly comment: ObjectComment;
  readonly about: string;
  readonly canChange: boolean;
  readonly isBusy: boolean;
  readonly onChange: () => void;
  readonly onRemove: () => void;
}

export function CommentRow({ comment, about, canChange, isBusy, onChange, onRemove }: Props) {
  const { t, locale } = useTexts();
  const { author, text, createdAt, updatedAt = createdAt } = comment;
  return (
    <li ref={focusParentOnUnmount}>
      <div className="comment-head">
        <p>
          <b>{author.name}</b>
          <br />
          <small>
            {formatDateTime(updatedAt, locale)} · {about}
          </small>
        </p>
        {canChange && (
          <>
            <IconButton icon={Pencil} label={t('editComment')} isRunning={isBusy} onPress={onChange} />
            <IconButton icon={Trash2} label={t('deleteComment')} isRunning={isBusy} onPress={onRemove} />
          </>
        )}
      </div>
      <p className="written">{text}</p>
    </li>
  );
}
