import { type ReactNode, useContext, useState } from 'react';
import type { EditResult, ObjectEditInfo } from '../../core/contracts/editing.ts';
import { cleanLabel } from '../../core/display/cleanLabel.ts';
import { joinKind } from '../../core/display/joinKind.ts';
import { ariaDisabledWhile } from '../../core/ui/ariaDisabledWhile.ts';
import { ErrorAlert } from '../../core/ui/ErrorAlert.tsx';
import { GatedButton } from '../../core/ui/GatedButton.tsx';
import { Modal } from '../../core/ui/Modal.tsx';
import { QueryState } from '../../core/ui/QueryState.tsx';
import { RunButton } from '../../core/ui/RunButton.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import { CreatedNote } from '../forms/CreatedNote.tsx';
import { LeaveGuardContext } from '../forms/LeaveGuardContext.ts';
import { isStaleWrite } from '../forms/useVersionedForm.ts';
import { SavingNote } from '../writing/SavingNote.tsx';
import { ValidationAlert } from '../writing/ValidationAlert.tsx';
import { EditFormFields } from './EditFormFields.tsx';
import { EditHistory } from './EditHistory.tsx';
import type { EditMode } from './editForm.ts';
import type { EditedObject } from './editObject.ts';
import { TechnicalReview } from './TechnicalReview.tsx';
import { technicalDefaults } from './technicalDefaults.ts';
import { useEditForm } from './useEditForm.ts';

interface Props {
  readonly object: EditedObject;
  readonly label: string | undefined;
  readonly asked: EditMode;
  readonly onSaved: (result: EditResult) => void;
  readonly onClose: () => void;
}

const titles = {
  metadata: 'edit',
  technical: 'edit',
  report: 'editing.report',
  history: 'editing.history',
} as const;

const submitTexts = { metadata: 'save', technical: 'editing.review', report: 'editing.sendReport' } as const;

/** Corrects an object of any kind, reports an error in it, or shows its history. */
export function EditDialog({ object, label, asked, onSaved, onClose }: Props) {
  const { t, tFirst, locale } = useTexts();
  const { askBefore } = useContext(LeaveGuardContext);
  const edit = useEditForm(object, asked, (result) => {
    onSaved(result);
    onClose();
  });
  const [labels, setLabels] = useState<Readonly<Record<string, string>>>({});
  const { info, form, mode, preview, isBusy, error } = edit;
  const names = info && { row: info.row, choices: info.choices, labels, locale };
  const isClosedToUser = mode === 'metadata' && info?.canEdit === false;
  const hasFields = form !== undefined && mode !== 'history' && !isClosedToUser;
  const hasProblem = edit.problems.length > 0;
  const isStale = !hasProblem && isStaleWrite(error);
  const isBlocked = preview !== undefined && preview.answer.blockers.length > 0;
  const close = () => askBefore(onClose, edit.isUnsaved);

  function showContent(): ReactNode {
    if (!form) return <QueryState query={edit.query} />;
    if (isClosedToUser) return <p>{t('editing.adminOnly')}</p>;
    if (mode === 'history') {
      return (
        info &&
        names && (
          <EditHistory
            object={object}
            info={info}
            names={names}
            isBusy={isBusy}
            onReviewed={edit.markReviewed}
            onLeave={onClose}
          />
        )
      );
    }
    if (preview && names)
      return <TechnicalReview projectId={object.projectId} preview={preview} names={names} />;
    return (
      <EditFormFields
        object={object}
        info={info}
        form={form}
        isBusy={isBusy}
        problems={edit.problems}
        onChange={edit.change}
        onLabel={(id, name) => setLabels((known) => (known[id] === name ? known : { ...known, [id]: name }))}
      />
    );
  }

  const canGoDeeper =
    mode === 'metadata' && info?.canEdit && technicalDefaults(object.kind, info.row) !== undefined;
  return (
    <Modal
      title={label ? `${t(titles[mode])} · ${label}` : t(titles[mode])}
      onClose={close}
      busy={isBusy}
      onSubmit={edit.submit}
      actions={
        <>
          <div className="save-outcome">
            {isBusy && <SavingNote label={mode === 'technical' && !preview ? t('loading') : undefined} />}
            <ValidationAlert invalid={hasProblem} texts={edit.problems.map(({ text }) => text)}>
              <ErrorAlert error={error} />
            </ValidationAlert>
            <CreatedNote created={edit.reported} />
          </div>
          {preview ? (
            <button
              type="button"
              className={isBlocked && !isStale ? 'primary' : undefined}
              onClick={edit.backToForm}
              {...ariaDisabledWhile(isBusy)}
            >
              {t('editing.backToForm')}
            </button>
          ) : (
            <button type="button" onClick={close} {...ariaDisabledWhile(isBusy)}>
              {hasFields ? t('cancel') : t('photos.close')}
            </button>
          )}
          {hasFields && !preview && (
            <RunButton type="submit" className={isStale ? undefined : 'primary'} isRunning={isBusy}>
              {t(edit.reported ? 'lateSuccess.createAnother' : submitTexts[mode])}
            </RunButton>
          )}
          {preview && (
            <GatedButton
              className={isStale || isBlocked ? undefined : 'primary'}
              disabledReason={isBlocked && t('editing.clearFirst')}
              isRunning={isBusy}
              onClick={edit.confirm}
            >
              {t('editing.confirm')}
            </GatedButton>
          )}
          {isStale && (
            <button
              type="button"
              className="primary"
              onClick={() => edit.open(mode)}
              {...ariaDisabledWhile(isBusy)}
            >
              {t('editing.reload')}
            </button>
          )}
        </>
      }
    >
      {form && (
        <p className="soft edited-object">
          {describeObject(tFirst([`editing.objects.${object.kind}`]) ?? object.kind, info, label)}
        </p>
      )}
      {showContent()}
      {canGoDeeper && (
        <button
          type="button"
          className="go-deeper"
          onClick={() => askBefore(() => edit.open('technical'), edit.isUnsaved)}
          {...ariaDisabledWhile(isBusy)}
        >
          {t(
            object.kind === 'SplicePlan' || object.kind === 'SpliceAssignment'
              ? 'editing.editPlan'
              : 'editing.technical',
          )}
        </button>
      )}
    </Modal>
  );
}

function describeObject(kind: string, info: ObjectEditInfo | undefined, label = ''): string {
  const row = info?.row;
  const named = row?.number ?? row?.designation ?? row?.cableDesignation ?? row?.lineIdentifier ?? label;
  const name = cleanLabel(named, '');
  // The title already contains the label.
  return name === '' || name === label ? kind : joinKind(kind, name);
}
