import { type FormEvent, type RefObject, useEffect, useImperativeHandle, useRef, useState } from 'react';
import { useLocation } from 'react-router';
import { useDirtyFlag } from '../../core/ui/useDirtyFlag.ts';
import { useSingleSave } from '../../editing/useSingleSave.ts';
import { useTexts } from '../../translations/useTexts.ts';
import {
  type CommentScope,
  type CommentScopeChoice,
  listCommentScopes,
  readCommentScope,
} from './commentScopes.ts';
import type { BlockProps } from './ObjectWork.ts';

/** Lets the rest of the page begin a comment in the form that stands on it. */
export interface CommentForm {
  readonly begin: (scope: CommentScope) => void;
}

interface Props extends Omit<BlockProps, 'onComment'> {
  readonly form: RefObject<CommentForm | null>;
  readonly isOpen: boolean;
}

/** The comments of the object, and the form for another one. */
export function CommentBlock({ work, writes, isBusy, form, isOpen }: Props) {
  const { t } = useTexts();
  const { object, snapshot, stored, assignment } = work;
  const choices = listCommentScopes(object, snapshot, stored.cables);
  const ownScope: CommentScope = assignment ? `assignmentId:${assignment.id}` : '';
  const [scope, setScope] = useCommentScope(choices, ownScope);
  const [text, setText] = useState('');
  const field = useRef<HTMLTextAreaElement>(null);
  const { isSaving, save } = useSingleSave();
  useDirtyFlag(`field-comment:${object.id}`, text.trim() !== '');
  useFocusAskedFor(field);
  useImperativeHandle(form, () => ({
    begin: (wanted) => {
      setScope(wanted);
      field.current?.focus();
    },
  }));

  async function submit(event: FormEvent) {
    event.preventDefault();
    const { member, plan } = readCommentScope(scope, object);
    let isStored = false;
    await save(async () => {
      isStored = await writes.queueFieldWrite({
        operationType: 'COMMENT',
        objectId: object.id,
        objectType: object.kind,
        payload: { text, ...member },
        baseVersion: 0,
        plan,
      });
    });
    if (!isStored) return;
    setText('');
    // The next one on a splice's own page is about that splice, too.
    setScope(findScope(choices, ownScope) ?? '');
  }

  const comments = stored.comments.filter(({ objectId }) => objectId === object.id);
  return (
    <section className="panel">
      <form className="stack" onSubmit={submit}>
        <label>
          {t('comments')}
          <select
            value={scope}
            onChange={({ target }) => setScope(findScope(choices, target.value) ?? '')}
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
          <textarea
            ref={field}
            name="text"
            required
            maxLength={4000}
            value={text}
            readOnly={isSaving}
            onChange={({ target }) => setText(target.value)}
          />
        </label>
        <button type="submit" className="primary" disabled={isBusy || isSaving || text.trim() === ''}>
          {t('offlineField.saveLocal')}
        </button>
      </form>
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

/**
 * What the comment is about. The address presets it once, when it is opened: what is chosen afterwards outlasts every
 * refresh of the data.
 */
function useCommentScope(choices: readonly CommentScopeChoice[], ownScope: CommentScope) {
  const { pathname, search } = useLocation();
  const address = pathname + search;
  const presetScope = () =>
    findScope(choices, new URLSearchParams(search).get('scope')) ?? findScope(choices, ownScope) ?? '';
  const [chosen, setChosen] = useState(() => ({ address, scope: presetScope() }));
  const current = chosen.address === address ? chosen : { address, scope: presetScope() };
  if (current !== chosen) setChosen(current);
  // What was chosen can have gone from the plan since.
  const scope = findScope(choices, current.scope) ?? '';
  return [scope, (next: CommentScope) => setChosen({ address, scope: next })] as const;
}

function findScope(choices: readonly CommentScopeChoice[], wanted: string | null): CommentScope | undefined {
  return choices.find(({ scope }) => scope === wanted)?.scope;
}

/** Once for each address that was opened to write a comment. */
function useFocusAskedFor(field: RefObject<HTMLTextAreaElement | null>): void {
  const { search } = useLocation();
  useEffect(() => {
    const parameters = new URLSearchParams(search);
    if (parameters.has('scope') || parameters.get('focusComment') === '1') field.current?.focus();
  }, [search, field]);
}
