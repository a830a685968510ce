import { IMPORT_ENTRY_KINDS, PROPOSED_ACTIONS } from '../../core/contracts/enumerations.ts';
import { RemoteObjectPicker } from '../../editing/pickers/RemoteObjectPicker.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import type { Proposal } from './entryForm.ts';
import { SourceFieldsForm } from './SourceFieldsForm.tsx';

interface Props {
  readonly projectId: string;
  readonly proposal: Proposal;
  /** Whether the entry is new. Only then can the user choose the kind of object. */
  readonly isNew: boolean;
  readonly onChange: (changes: Partial<Proposal>) => void;
}

export function ProposalFields({ projectId, proposal, isNew, onChange }: Props) {
  const { t } = useTexts();
  return (
    <>
      {isNew && (
        <label>
          {t('documents.objectType')}
          <select
            value={proposal.objectType}
            onChange={({ target }) => {
              const objectType = IMPORT_ENTRY_KINDS.find((kind) => kind === target.value);
              if (objectType) onChange({ objectType, fields: {}, existingObjectId: null });
            }}
          >
            {IMPORT_ENTRY_KINDS.map((kind) => (
              <option key={kind} value={kind}>
                {t(`editing.objects.${kind}`)}
              </option>
            ))}
          </select>
        </label>
      )}
      <SourceFieldsForm
        projectId={projectId}
        kind={proposal.objectType}
        fields={proposal.fields}
        onChange={(fields) => onChange({ fields })}
      />
      <label>
        {t('documents.proposedAction')}
        <select
          value={proposal.proposedAction}
          onChange={({ target }) => {
            const proposedAction = PROPOSED_ACTIONS.find((action) => action === target.value);
            if (!proposedAction) return;
            onChange({ proposedAction, ...(proposedAction === 'CREATE' && { existingObjectId: null }) });
          }}
        >
          {PROPOSED_ACTIONS.map((action) => (
            <option key={action} value={action}>
              {t(`documents.actions.${action}`)}
            </option>
          ))}
        </select>
      </label>
      {proposal.proposedAction !== 'CREATE' && (
        <RemoteObjectPicker
          projectId={projectId}
          kind={proposal.objectType}
          title={t('documents.targetObject')}
          value={proposal.existingObjectId ?? ''}
          onChange={(existingObjectId) => onChange({ existingObjectId })}
          required
        />
      )}
    </>
  );
}
