/*
 * Shows the objects of one kind page by page and opens a form for the chosen one. `useImportPlace`
 * holds the kind and the id, starting from the object of the current task, and the list and the
 * chosen object are derived from them on each render. The form reports unsaved input to `input`,
 * and `choose` goes through the same guard before it moves on. Because the form's key contains
 * kind and id, another choice mounts a new form.
 */
import { useState } from 'react';
import { ChoiceButtons } from '../../core/ui/ChoiceButtons.tsx';
import { cutPage } from '../../core/ui/PagedList.tsx';
import { PAGE_SIZE, Pagination } from '../../core/ui/Pagination.tsx';
import { DirtyFlagContext } from '../../core/ui/useDirtyFlag.ts';
import { useGuardedPart } from '../../editing/forms/useGuardedPart.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { useImportPlace } from '../shared/useImportInput.ts';
import { describeTask } from './describeTask.ts';
import { EditorFrame } from './EditorFrame.tsx';
import type { EditorProps } from './EditorProps.ts';
import { ObjectForm } from './ObjectForm.tsx';
import { listObjects, OBJECT_KINDS, type ObjectKind, objectOf } from './objectDraft.ts';

interface Choice {
  readonly kind: ObjectKind;
  /**
   * Without an id, a kind is selected but no form is open.
   */
  readonly id?: string | undefined;
}

/** Lists objects by kind, and corrects their names, addresses and types. */
export function ObjectsEditor(props: EditorProps) {
  const { review, groupId, onClose, onApplied } = props;
  const { t } = useTexts();
  const input = useGuardedPart();
  const task = review.groups.find((group) => group.id === groupId);
  const [{ kind, id }, setChoice] = useImportPlace<Choice>('object', () => objectOf(task));
  const objects = listObjects(kind, review.workspace);
  // An id that is not among the objects of this kind gives `undefined`, which closes the form and
  // leaves the list usable.
  const chosen = objects.find((object) => object.id === id);
  // Computed on the first render only, to open the page that contains the chosen object. The index
  // starts at zero, hence the `+ 1`: if `PAGE_SIZE` were 10, index 9 would give ceil(10 / 10) = 1
  // and index 10 would give ceil(11 / 10) = 2.
  const [page, setPage] = useState(() => (chosen ? Math.ceil((objects.indexOf(chosen) + 1) / PAGE_SIZE) : 1));
  const shown = cutPage(objects, page).items;

  function choose(choice: Choice) {
    // Both updates sit inside the callback, so choice and page stay as they are unless `askBefore`
    // runs it.
    input.askBefore(() => {
      setChoice(choice);
      // Another kind has another list, which may have fewer pages. A choice within the same kind
      // keeps the page, so the clicked object stays in view.
      if (choice.kind !== kind) setPage(1);
    });
  }

  return (
    <EditorFrame title={t('projectImport.engineering.editors.objectsTitle')} onClose={onClose}>
      <ChoiceButtons
        label={t('projectImport.engineering.fields.objectType')}
        items={OBJECT_KINDS.map((value) => ({ value, label: value }))}
        value={kind}
        onChange={(next) => choose({ kind: next })}
      />
      <ul className="import-objects">
        {shown.map((object) => (
          <li key={object.id}>
            <button
              type="button"
              aria-pressed={object === chosen}
              onClick={() => choose({ kind, id: object.id })}
            >
              <b>{object.label || '—'}</b>
              {object.address && <small>{object.address}</small>}
            </button>
          </li>
        ))}
      </ul>
      <Pagination page={page} total={objects.length} onPage={setPage} isEmpty={shown.length === 0} />
      {task && chosen && objectOf(task).id === id && (
        <p className="work-warning">{describeTask(task).description}</p>
      )}
      {chosen && (
        <DirtyFlagContext value={input.report}>
          <ObjectForm
            key={`${kind} ${chosen.id}`}
            {...props}
            kind={kind}
            object={chosen}
            onApplied={(session, nextReview, impact, keepsInput) => {
              // Dropping the id closes the form after a save but keeps the list on the same kind.
              // If input is to be kept, the form stays open.
              if (!keepsInput) setChoice({ kind });
              onApplied(session, nextReview, impact, keepsInput);
            }}
          />
        </DirtyFlagContext>
      )}
    </EditorFrame>
  );
}
