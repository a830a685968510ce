import type { EngineeringGroup, EngineeringReview } from '../../core/contracts/engineeringReview.ts';
import type { ImportSession } from '../../core/contracts/projectImports.ts';
import { RunButton } from '../../core/ui/RunButton.tsx';
import { SavingForm } from '../../core/ui/SavingForm.tsx';
import { TextField } from '../../core/ui/TextField.tsx';
import { isReason } from '../../editing/reason/isReason.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { useEdits } from '../shared/useEdits.ts';
import type { EditorProps } from './EditorProps.ts';
import { explainRefusal } from './explainRefusal.ts';
import { useEngineeringAction } from './useEngineeringAction.ts';

interface Props {
  readonly session: ImportSession;
  readonly review: EngineeringReview;
  readonly online: boolean;
  readonly group: EngineeringGroup;
  readonly onDeferred: EditorProps['onApplied'];
}

/** Defers a task, with a reason that all users can read. */
export function DeferForm({ session, review, online, group, onDeferred }: Props) {
  const { t } = useTexts();
  const { fields, edit, forgetSent } = useEdits(`defer:${group.id}`, { reason: '' });
  const reason = fields.reason.trim();
  const { saveAtOnce, canSend, isSending, errorText } = useEngineeringAction({
    session,
    review,
    online,
    groupId: group.id,
    onApplied: onDeferred,
    explain: explainRefusal,
    build: () => ({
      kind: 'DEFER_GROUP',
      groupId: group.id,
      objectLabel: group.objectRef.label,
      reason,
    }),
    forgetSent,
  });
  const isComplete = isReason(reason);
  return (
    <SavingForm
      isSaving={isSending}
      onSubmit={() => isComplete && void saveAtOnce()}
      fields={
        <TextField
          autoFocus
          label={t('projectImport.engineering.fields.deferReasonPlaceholder')}
          hint={isReason(fields.reason) ? undefined : t('projectImport.conflicts.reasonMinError')}
          value={fields.reason}
          onChange={({ target }) => edit({ reason: target.value })}
        />
      }
    >
      {errorText && <p role="alert">{errorText}</p>}
      <RunButton type="submit" className="primary" isRunning={isSending} disabled={!canSend || !isComplete}>
        {t('projectImport.engineering.actions.saveDefer')}
      </RunButton>
    </SavingForm>
  );
}
