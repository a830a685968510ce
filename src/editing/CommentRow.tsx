/*
 * Shows one comment with its author, time, subject and text, and buttons to change or delete it
 * for those who may. It makes no request itself: both buttons only call back to the parent, which
 * does the work.
 */
import { Pencil, Trash2 } from 'lucide-react';
import type { Version } from '../core/contracts/fields.ts';
import { formatDateTime } from '../core/display/formatDateTime.ts';
import { useTexts } from '../translations/useTexts.ts';

/**
 * The least a comment must have to be listed; kinds of comments with more fields fit as well.
 */
export interface ObjectComment {
  readonly id: string;
  readonly text: string;
  /**
   * Not shown in the row, but the panel sends it back with a change or deletion.
   */
  readonly version: Version;
  readonly createdAt: string;
  readonly updatedAt?: string;
  readonly author: { readonly id: string; readonly name: string };
}

interface Props {
  readonly comment: ObjectComment;
  readonly about: string;
  /**
   * Decided by the parent; if false, the buttons are left out rather than disabled.
   */
  readonly canChange: boolean;
  readonly isBusy: boolean;
  readonly onChange: () => void;
  readonly onRemove: () => void;
}

export function CommentRow({ comment, about, canChange, isBusy, onChange, onRemove }: Props) {
  const { t, locale } = useTexts();
  // A comment without `updatedAt` shows the time it was created.
  const { author, text, createdAt, updatedAt = createdAt } = comment;
  return (
    <li>
      <p>
        <b>{author.name}</b>
        <br />
        <small>
          {formatDateTime(updatedAt, locale)} · {about}
        </small>
      </p>
      <p className="written">{text}</p>
      {canChange && (
        <div className="actions">
          <button type="button" disabled={isBusy} onClick={onChange}>
            <Pencil size={20} aria-hidden />
            {t('editComment')}
          </button>
          <button type="button" disabled={isBusy} onClick={onRemove}>
            <Trash2 size={20} aria-hidden />
            {t('deleteComment')}
          </button>
        </div>
      )}
    </li>
  );
}
