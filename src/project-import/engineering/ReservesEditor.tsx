/*
 * Lists reserves by category and sends one of three wishes for them: confirm one, keep all
 * unassigned ones, or convert one into a splice. All three share one `work`, so a single impact is
 * held at a time. `convertedId` decides whether the conversion form is open, while `fields` lives
 * on independently of it. Opening, editing or cancelling the form calls `work.drop`, so that an
 * impact on screen does not outlast the input it was computed from.
 */
import { useState } from 'react';
import { ChoiceButtons } from '../../core/ui/ChoiceButtons.tsx';
import { RunButton } from '../../core/ui/RunButton.tsx';
import { isSameInput } from '../../editing/forms/isSameInput.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { useImportInput } from '../shared/useImportInput.ts';
import { EditorFrame } from './EditorFrame.tsx';
import type { EditorProps } from './EditorProps.ts';
import { HeldImpact } from './HeldImpact.tsx';
import { Conversion } from './reserves/Conversion.tsx';
import {
  beginConversion,
  type ConversionFields,
  describeReserveAction,
  findReserve,
  type ReserveWish,
} from './reserves/describeReserve.ts';
import { ReserveList } from './reserves/ReserveList.tsx';
import './reserves/reserves.css';
import { useEngineeringAction } from './useEngineeringAction.ts';

type Category = 'UNASSIGNED' | 'MUFFE_LOCAL' | 'POP_RESERVE';

/** Lists tubes kept in reserve. The user confirms them as reserves, or splices them after all. */
export function ReservesEditor({ groupId: _reservesBelongToNoTask, ...editor }: EditorProps) {
  const { t } = useTexts();
  const { workspace } = editor.review;
  const { reserves } = workspace;
  const { muffeLocal, popReserves, unassigned, activeSpliceCount } = reserves;
  // Decided on the first render only. If the last unassigned reserve disappears later, the
  // category stays selected and its list is empty.
  const [category, setCategory] = useState<Category>(unassigned.length > 0 ? 'UNASSIGNED' : 'MUFFE_LOCAL');
  const [convertedId, setConvertedId] = useState<string>();
  // Looked up on each render, so a new review without this reserve yields `undefined`.
  const converted = findReserve(reserves, convertedId);
  // The input stays for the next reserve, since several tubes mostly come from one cable. Only changes made since
  // the form was opened count as unsaved.
  const [openedWith, setOpenedWith] = useState<ConversionFields>();
  // Nothing counts as unsaved while the form is closed. If it was opened with 4 in a field, 4 is
  // unchanged and 5 is unsaved.
  const isTyped = (now: ConversionFields) => converted !== undefined && !isSameInput(now, openedWith);
  const [fields, setFields, forgetSent] = useImportInput(
    'conversion',
    () => beginConversion(workspace),
    isTyped,
  );
  // Setting state during render makes React render again at once. The condition is then false, so
  // this cannot loop. Clearing the id also keeps the form from reopening if a later review
  // contains the reserve again.
  if (convertedId !== undefined && !converted) setConvertedId(undefined);
  // `groupId` was taken out of `editor` in the parameter list, so none is passed on here.
  const work = useEngineeringAction<ReserveWish>({
    ...editor,
    // The wish names only the kind and, where needed, the reserve. Reserves and fields come from
    // the current render.
    build: (wish) => describeReserveAction(wish, reserves, fields),
    // Only a conversion sends the fields. Confirming or keeping reserves must leave them for the
    // form that may still be open.
    forgetSent: ({ kind }) => kind === 'convert' && forgetSent(),
    onApplied(session, review, impact, keepsInput) {
      // A saved conversion closes the form, because `HeldImpact` passes `keepsInput` as false for
      // it. After another action the form stays open only if something was typed: with a changed
      // field it remains, with the values it was opened with it closes.
      if (!keepsInput || !isTyped(fields)) setConvertedId(undefined);
      editor.onApplied(session, review, impact, keepsInput);
    },
  });

  function convert(id: string) {
    // The comparison values are taken only when the form opens. Moving from one reserve to another
    // with the form open keeps the earlier ones; otherwise changes already typed would stop
    // counting as unsaved.
    if (!converted) setOpenedWith(fields);
    setConvertedId(id);
    work.drop();
  }

  // Keyed by category, so the button counts and the list shown read the same arrays.
  const lists = { UNASSIGNED: unassigned, MUFFE_LOCAL: muffeLocal, POP_RESERVE: popReserves };
  const names: readonly (readonly [Category, string])[] = [
    ['MUFFE_LOCAL', t('projectImport.engineering.editors.muffeReserves')],
    ['POP_RESERVE', t('projectImport.engineering.editors.popReserves')],
    ['UNASSIGNED', t('projectImport.engineering.editors.unassignedReserves')],
  ];
  return (
    <EditorFrame
      title={t('projectImport.engineering.editors.reservesTitle')}
      errorText={work.errorText}
      onClose={editor.onClose}
      notes={
        <p className="soft">
          {t('projectImport.engineering.editors.reservesRule')}{' '}
          {t('projectImport.engineering.metrics.splices')}: <b>{activeSpliceCount}</b>
        </p>
      }
    >
      <ChoiceButtons
        label={t('projectImport.engineering.editors.reservesTitle')}
        items={names.map(([value, name]) => ({ value, label: `${name} (${lists[value].length})` }))}
        value={category}
        onChange={setCategory}
      />
      {converted && (
        <Conversion
          reserve={converted}
          cables={workspace.cables}
          fields={fields}
          onEdit={(change) => {
            // Merges into the latest fields, so two changes in quick succession do not overwrite
            // each other.
            setFields((current) => ({ ...current, ...change }));
            work.drop();
          }}
          canCheck={work.canSend}
          isChecked={work.impact !== undefined}
          onCheck={() => void work.check({ kind: 'convert', id: converted.id })}
          onCancel={() => {
            // Cancelling clears only the id. The fields stay, ready for the next reserve.
            setConvertedId(undefined);
            work.drop();
          }}
        />
      )}
      {category === 'UNASSIGNED' && unassigned.length > 0 && (
        <div className="actions">
          <RunButton
            className={converted || work.impact ? undefined : 'primary'}
            disabled={!work.canSend}
            onClick={() => void work.check({ kind: 'keepAll' })}
          >
            {t('projectImport.engineering.actions.keepLocalMuffeReserveNoEvs')} ({unassigned.length})
          </RunButton>
        </div>
      )}
      <HeldImpact work={work} keepsInput={work.heldWish?.kind !== 'convert'} />
      <ReserveList
        key={category}
        reserves={lists[category]}
        canSend={work.canSend}
        onConfirm={(id) => void work.check({ kind: 'confirm', id })}
        onConvert={convert}
      />
    </EditorFrame>
  );
}
