import { Ban, Trash2 } from 'lucide-react';
import type { ProjectImportDraft } from '../../core/contracts/projectImports.ts';
import { formatDateTime } from '../../core/display/formatDateTime.ts';
import { IconButton } from '../../core/ui/IconButton.tsx';
import { RunButton } from '../../core/ui/RunButton.tsx';
import { StatusBadge } from '../../core/ui/StatusBadge.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import type { DraftEnd } from './DraftsPanel.tsx';
import { draftTone } from './draftTone.ts';
import { nameOfDraft } from './nameOfDraft.ts';

interface Props {
  readonly draft: ProjectImportDraft;
  readonly isDisabled: boolean;
  readonly onResume: () => void;
  readonly onOpenProject: (projectId: string) => void;
  readonly onEnd: (way: DraftEnd) => void;
}

export function DraftRow({ draft, isDisabled, onResume, onOpenProject, onEnd }: Props) {
  const { t, locale } = useTexts();
  const { displayStage, projectId, counts } = draft;
  const figures = [
    `${t('projectImport.validation.errorsCount')}:\u00a0${draft.errorCount}`,
    `${t('projectImport.validation.warningsCount')}:\u00a0${draft.warningCount}`,
    ...(counts.kvzs > 0 ? [`KVz:\u00a0${counts.kvzs}`] : []),
    ...(counts.muffes > 0 ? [`Muffe:\u00a0${counts.muffes}`] : []),
  ];
  return (
    <li className="import-draft-row">
      <div className="heading">
        <h3>{nameOfDraft(draft)}</h3>
        <StatusBadge status={draftTone(draft)} label={t(`projectImport.drafts.stages.${displayStage}`)} />
      </div>
      <small>{[draft.sourceFilename, ...figures].join(' · ')}</small>
      <small>
        {t('projectImport.drafts.uploadedAt')} {formatDateTime(draft.createdAt, locale)} ·{' '}
        {t('projectImport.drafts.updatedAt')} {formatDateTime(draft.updatedAt, locale)}
      </small>
      <div className="actions">
        {draft.canResume && (
          <RunButton disabled={isDisabled} onClick={onResume}>
            {t('projectImport.drafts.resume')}
          </RunButton>
        )}
        {projectId && (
          <button type="button" onClick={() => onOpenProject(projectId)}>
            {t('projectImport.drafts.openProject')}
          </button>
        )}
        {draft.canCancel && (
          <IconButton
            icon={Ban}
            label={t('projectImport.drafts.cancel')}
            disabled={isDisabled}
            onPress={() => onEnd('cancel')}
          />
        )}
        {draft.canDelete && (
          <IconButton
            icon={Trash2}
            label={t('projectImport.drafts.delete')}
            disabled={isDisabled}
            onPress={() => onEnd('delete')}
          />
        )}
      </div>
    </li>
  );
}
