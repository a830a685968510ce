/*
 * Edits the data of a POP together with the cables that begin there, or shows just an error if the
 * workspace is marked `multiPopBlocked`. The text fields live in `useEdits` and the ticks in
 * `useImportInput`. `linkTrunks` turns trunks and ticks into a list of cable ids, and `draftPop`
 * combines that list with the fields into one action. Ticks and fields are forgotten together,
 * since they are sent together. Edits call `work.drop`, except for the note, which calls
 * `work.dropInvalid`.
 */
import { TextField } from '../../core/ui/TextField.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import { PHYSICAL_TYPES } from '../shared/PopForm.tsx';
import { useEdits } from '../shared/useEdits.ts';
import { useImportInput } from '../shared/useImportInput.ts';
import { EditorActions } from './EditorActions.tsx';
import { EditorFrame } from './EditorFrame.tsx';
import type { EditorProps } from './EditorProps.ts';
import { NoteField } from './NoteField.tsx';
import {
  beginsAtPop,
  draftPop,
  findTrunks,
  isPopComplete,
  linkTrunks,
  type PopFields,
  readPop,
  type TrunkTicks,
} from './popDraft.ts';
import { useEngineeringAction } from './useEngineeringAction.ts';

/** Defines the POP, and chooses the cables that begin there. */
export function PopEditor(props: EditorProps) {
  const { t } = useTexts();
  const { multiPopBlocked, pops } = props.review.workspace;
  // The form is a component of its own, so its hooks do not run while it is blocked. Calling them
  // here after this return would break React's rule that hooks run in the same order on each
  // render.
  if (!multiPopBlocked) return <PopForm {...props} />;
  return (
    <EditorFrame
      title={t('projectImport.engineering.editors.popTitle')}
      errorText={t('projectImport.engineering.groups.multiPopDesc', { count: pops.length })}
      onClose={props.onClose}
    />
  );
}

/**
 * Stands in as the task's id when the editor is opened without a `groupId`.
 */
const ROOT_TASK = 'group:pop-root';

/**
 * Destructuring takes `groupId` out of `props`, so it has to be passed to `useEngineeringAction`
 * explicitly. Spreading `props` alone would lose the default.
 */
function PopForm({ groupId = ROOT_TASK, ...props }: EditorProps) {
  const { t } = useTexts();
  const { review, onClose } = props;
  const { fields, edit, forgetSent } = useEdits('pop-editor', readPop(review));
  const trunks = findTrunks(review.workspace);
  // The map holds only the boxes the user has touched; the others fall back to `beginsAtPop`. The
  // last function compares the resulting state with the original one, not the number of clicks. If
  // a cable begins at the POP and is unticked and then ticked again, it compares true with true
  // and does not count as changed. Entries for cables that are no longer trunks are ignored,
  // because the loop runs over `trunks`.
  const [ticks, setTicks, forgetTicks] = useImportInput<TrunkTicks>(
    'pop-trunks',
    () => new Map(),
    (ticked) => trunks.some((cable) => (ticked.get(cable.id) ?? beginsAtPop(cable)) !== beginsAtPop(cable)),
  );
  // The checkboxes and the draft both read this list, so what is sent matches what is ticked on
  // screen.
  const linked = linkTrunks(trunks, ticks);
  const work = useEngineeringAction({
    ...props,
    groupId,
    build: () => draftPop(fields, linked),
    // The call inside reaches the `forgetSent` from `useEdits`, not this method, because a
    // method's name is not in scope in its own body.
    forgetSent() {
      forgetSent();
      forgetTicks();
    },
  });

  function shape(change: Partial<PopFields>) {
    edit(change);
    work.drop();
  }

  // A note takes a different path from the other fields: it does not call `work.drop`.
  function writeNote(note: string) {
    edit({ note });
    work.dropInvalid();
  }

  function tick(id: string, isTicked: boolean) {
    // Changing a copy leaves the current state untouched and gives the setter a new reference.
    const next = new Map(ticks);
    // Deleting the entry first moves it to the end of the map.
    next.delete(id);
    // `Map.set` returns the map itself, so the finished copy goes straight to the setter. Ticking
    // cables 1 and 2 and then changing 1 again leaves the order 2, 1.
    setTicks(next.set(id, isTicked));
    work.drop();
  }

  return (
    <EditorFrame
      title={t('projectImport.engineering.editors.popTitle')}
      notes={<p className="soft">{t('projectImport.engineering.editors.popSingleHint')}</p>}
      errorText={work.errorText}
      onClose={onClose}
    >
      <div className="fields">
        <TextField
          label={`${t('projectImport.engineering.fields.popNumber')} *`}
          placeholder="PoP-01 / MFG-01"
          maxLength={1000}
          value={fields.number}
          onChange={({ target }) => shape({ number: target.value })}
        />
        <label>
          {t('projectImport.engineering.fields.physicalType')} *
          <select
            value={fields.physicalType}
            onChange={({ target }) => shape({ physicalType: target.value === 'MFG' ? 'MFG' : 'POP' })}
          >
            <option value="POP">{PHYSICAL_TYPES.POP}</option>
            <option value="MFG">{PHYSICAL_TYPES.MFG}</option>
          </select>
        </label>
        <TextField
          label={`${t('projectImport.engineering.fields.address')} *`}
          placeholder={t('projectImport.engineering.fields.addressPlaceholder')}
          maxLength={1000}
          value={fields.address}
          onChange={({ target }) => shape({ address: target.value })}
        />
        <TextField
          label={t('projectImport.engineering.fields.city')}
          maxLength={1000}
          value={fields.city}
          onChange={({ target }) => shape({ city: target.value })}
        />
        <NoteField value={fields.note} onChange={writeNote} />
        {trunks.length > 0 && (
          <fieldset>
            <legend>{t('projectImport.engineering.editors.linkedTrunks')}</legend>
            {trunks.map(({ id, designation, rezizCount, tubeCount, toLabel }) => (
              <label key={id}>
                <input
                  type="checkbox"
                  checked={linked.includes(id)}
                  onChange={({ target }) => tick(id, target.checked)}
                />
                <span>
                  <b>{designation}</b> ({rezizCount}F, {tubeCount} HK-Bd) → {toLabel || '—'}
                </span>
              </label>
            ))}
          </fieldset>
        )}
      </div>
      <EditorActions
        work={work}
        onCheck={() => void work.check()}
        onCancel={onClose}
        missing={isPopComplete(fields) ? undefined : t('projectImport.engineering.editors.popRequiredFields')}
      />
    </EditorFrame>
  );
}
