import { type FormEvent, type RefObject, useEffect, useImperativeHandle, useMemo, useRef } from 'react';
import { useLocation } from 'react-router';
import { RunButton } from '../../core/ui/RunButton.tsx';
import { TextArea } from '../../core/ui/TextArea.tsx';
import { useKeptInput } from '../../editing/forms/useKeptInput.ts';
import { useRemoved } from '../../editing/forms/useRemoved.ts';
import { useSingleSave } from '../../editing/writing/useSingleSave.ts';
import { useTexts } from '../../translations/useTexts.ts';
import {
  type CommentScopeChoice,
  type CommentScopeKey,
  listCommentScopes,
  readCommentScope,
} from './commentScopes.ts';
import type { BlockProps } from './ObjectWork.ts';
import { WaitingComments } from './WaitingComments.tsx';

/** Lets other parts of the page start a comment in the form. */
export interface CommentForm {
  readonly begin: (scope: CommentScopeKey) => void;
}

interface Props extends Omit<BlockProps, 'onComment'> {
  readonly form: RefObject<CommentForm | null>;
  readonly isOpen: boolean;
}

/** The comments on the object, and the form for a new one. */
export function CommentBlock({ work, writes, isBusy, form, isOpen }: Props) {
  const { t } = useTexts();
  const { object, snapshot, stored, assignment, cable } = work;
  const offered = useMemo(
    () => listCommentScopes(object, snapshot, stored.cables),
    [object, snapshot, stored.cables],
  );
  const removed = useRemoved(object.id, offered, (choice) => choice.scope);
  const ownScope: CommentScopeKey = assignment ? `assignmentId:${assignment.id}` : '';
  // Keyed by the cable, so that a draft stays when the user switches to the cable's other end.
  const { text, scope, change, beginNext } = useCommentDraft(
    cable?.id ?? object.id,
    [...offered, ...removed],
    ownScope,
  );
  const choices = [...offered, ...removed.filter((choice) => choice.scope === scope)];
  const field = useRef<HTMLTextAreaElement>(null);
  const { isPending: isSaving, save } = useSingleSave();
  useFocusAskedFor(field);
  useImperativeHandle(form, () => ({
    begin: (wanted) => {
      change({ scope: wanted });
      field.current?.focus();
    },
  }));

  async function submit(event: FormEvent) {
    event.preventDefault();
    let isStored = false;
    await save(async () => {
      isStored = await writes.queueFieldWrite({
        operationType: 'COMMENT',
        objectId: object.id,
        objectType: object.kind,
        payload: { text, ...readCommentScope(scope) },
        baseVersion: 0,
        plan: choices.find((choice) => choice.scope === scope)?.plan,
      });
    });
    if (isStored) beginNext();
  }

  const comments = stored.comments.filter(({ objectId }) => objectId === object.id);
  return (
    <section className="panel">
      <form className="stack" onSubmit={submit}>
        <label>
          {t('comments')}
          <select
            value={scope}
            onChange={({ target }) => change({ scope: findScope(choices, target.value) ?? '' })}
            disabled={isSaving}
          >
            {choices.map((choice) => (
              <option key={choice.scope} value={choice.scope}>
                {choice.label}
              </option>
            ))}
          </select>
        </label>
        <label>
          {t('addComment')}
          <TextArea
            ref={field}
            name="text"
            required
            maxLength={4000}
            value={text}
            readOnly={isSaving}
            onChange={({ target }) => change({ text: target.value })}
          />
        </label>
        <RunButton
          type="submit"
          className="primary"
          isRunning={isSaving}
          disabled={isBusy || text.trim() === ''}
        >
          {t('offlineField.saveLocal')}
        </RunButton>
      </form>
      <WaitingComments {...work} />
      <details className="fold" open={isOpen}>
        <summary>{t('comments')}</summary>
        {comments.length === 0 && <p className="soft">{t('ui339.empty')}</p>}
        <ul className="rows">
          {comments.map(({ id, author, text: said }) => (
            <li key={id}>
              <span>
                <b>{author.name}</b> · {said}
              </span>
            </li>
          ))}
        </ul>
      </details>
    </section>
  );
}

interface CommentDraft {
  readonly text: string;
  readonly scope: CommentScopeKey;
  /** The URL at which the draft was last changed. */
  readonly address: string;
}

/**
 * The comment being written, and its scope. When a URL with a scope is opened, it presets the scope once. A scope
 * that the user chooses is kept when the data is refreshed, and when the text is restored on another page.
 */
function useCommentDraft(placeId: string, choices: readonly CommentScopeChoice[], ownScope: CommentScopeKey) {
  const { pathname, search } = useLocation();
  const address = pathname + search;
  const [draft, setDraft, forgetSent] = useKeptInput<CommentDraft>(
    `field-comment:${placeId}`,
    () => ({ text: '', scope: ownScope, address: '' }),
    ({ text }) => text.trim() !== '',
  );
  const { text } = draft;
  const asked = findScope(choices, new URLSearchParams(search).get('scope'));
  const preset = asked ?? (text === '' ? ownScope : draft.scope);
  // The object at the other end of a cable lacks the chosen scope. Input that is restored after the end of a session may
  // have a scope that a plan change has removed since.
  const scope = findScope(choices, draft.address === address ? draft.scope : preset) ?? '';
  return {
    text,
    scope,
    change: (changed: Partial<CommentDraft>) => setDraft({ text, scope, address, ...changed }),
    /** Empties the field once its text is stored, but keeps what the user has typed or chosen since. */
    beginNext: () => {
      // On a splice's own page, the next comment is about the splice again.
      if (forgetSent()) setDraft({ text: '', scope: ownScope, address });
      else setDraft((latest) => (latest.text === text ? { ...latest, text: '' } : latest));
    },
  } as const;
}

function findScope(
  choices: readonly CommentScopeChoice[],
  wanted: string | null,
): CommentScopeKey | undefined {
  return choices.find(({ scope }) => scope === wanted)?.scope;
}

/** Focuses the field whenever a URL is opened that asks for a comment. */
function useFocusAskedFor(field: RefObject<HTMLTextAreaElement | null>): void {
  const { search } = useLocation();
  useEffect(() => {
    const parameters = new URLSearchParams(search);
    if (parameters.has('scope') || parameters.get('focusComment') === '1') field.current?.focus();
  }, [search, field]);
}
