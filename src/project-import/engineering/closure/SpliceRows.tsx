import { useMemo } from 'react';
import { flushSync } from 'react-dom';
import { RunButton } from '../../../core/ui/RunButton.tsx';
import { useInfiniteScroll } from '../../../core/ui/useInfiniteScroll.ts';
import { useTexts } from '../../../translations/useTexts.ts';
import { useRowEdits } from '../../shared/useRowEdits.ts';
import { HeldImpact } from '../HeldImpact.tsx';
import { useEngineeringAction } from '../useEngineeringAction.ts';
import { type ClosurePart, groupOf } from './ClosurePart.ts';
import { beginSplice, describeUpdates, type SpliceFields } from './describeSplices.ts';
import { listMistakes } from './listMistakes.ts';
import { SpliceRow } from './SpliceRow.tsx';

/** Lists the splices of a closure, which the user corrects one by one and confirms together. */
export function SpliceRows({ muffe, connected, editor }: ClosurePart) {
  const { t } = useTexts();
  const records = muffe.spliceRows.map(beginSplice);
  const { rows, edit, forget } = useRowEdits(`splices:${muffe.id}`, records, ({ row }) => row);
  const [count, end] = useInfiniteScroll(muffe.id);
  const mistakes = useMemo(() => listMistakes(editor.session), [editor.session]);
  // Tubes without a splice have to be decided about first.
  const isNext = !muffe.unallocatedTubes?.some(({ tubes }) => tubes.length > 0);
  const selected = rows.filter(({ isSelected }) => isSelected);

  /** The wish contains the rows to confirm, so that a later change of the selection doesn't matter. */
  const work = useEngineeringAction<readonly number[]>({
    ...editor,
    groupId: groupOf({ muffe, editor }),
    build: (wanted) =>
      describeUpdates(
        muffe.id,
        rows.filter(({ row }) => wanted.includes(row)),
      ),
    forgetSent: forgetSaved,
    onApplied(...answer) {
      // Discard the saved input first: `onApplied` keeps the editor open if it contains unsaved input.
      flushSync(forgetSaved);
      editor.onApplied(...answer);
    },
  });

  function forgetSaved() {
    forget(rows.filter((splice, at) => isSaved(splice, records[at])).map(({ row }) => row));
  }

  /** Whether the row contains nothing unsaved: it was part of the action, or only its checkbox has changed. */
  function isSaved(splice: SpliceFields, record: SpliceFields | undefined) {
    const { isSelected } = splice;
    return (
      work.heldWish?.includes(splice.row) === true ||
      JSON.stringify(splice) === JSON.stringify({ ...record, isSelected })
    );
  }

  function selectAll(isSelected: boolean) {
    for (const { row } of rows) edit(row, { isSelected });
  }

  function change(splice: SpliceFields, typed: Partial<SpliceFields>) {
    edit(splice.row, { isSelected: true, ...typed });
    work.drop();
  }

  if (rows.length === 0) return null;
  return (
    <section className="import-closure-rows">
      <div className="actions">
        <button type="button" onClick={() => selectAll(true)}>
          {t('projectImport.engineering.actions.selectAll')}
        </button>
        <button type="button" onClick={() => selectAll(false)}>
          {t('projectImport.engineering.actions.clearSelection')}
        </button>
      </div>
      <div className="import-closure-confirm">
        <RunButton
          className={isNext && !work.impact ? 'primary' : undefined}
          disabled={!work.canSend || selected.length === 0}
          onClick={() => void work.check(selected.map(({ row }) => row))}
        >
          {t('projectImport.engineering.actions.confirmSelected', { count: selected.length })}
        </RunButton>
        {work.errorText && <p role="alert">{work.errorText}</p>}
      </div>
      <HeldImpact work={work} />
      <ul className="rows">
        {rows.slice(0, count).map((splice, at) => (
          <SpliceRow
            key={splice.row}
            splice={splice}
            connected={connected}
            cables={editor.review.workspace.cables}
            position={at + 1}
            mistakes={mistakes.get(splice.row)}
            onChange={(typed) => change(splice, typed)}
          />
        ))}
      </ul>
      {rows.length > count && <span ref={end} />}
    </section>
  );
}
