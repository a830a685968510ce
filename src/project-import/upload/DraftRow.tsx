import { Ban, type LucideIcon, Trash2 } from 'lucide-react';
import type { ProjectImportDraft } from '../../core/contracts/projectImports.ts';
import { formatDateTime } from '../../core/display/formatDateTime.ts';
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
          <button type="button" disabled={isDisabled} onClick={onResume}>
            {t('projectImport.drafts.resume')}
          </button>
        )}
        {projectId && (
          <button type="button" onClick={() => onOpenProject(projectId)}>
            {t('projectImport.drafts.openProject')}
          </button>
        )}
        {draft.canCancel && (
          <QuietButton icon={Ban} isDisabled={isDisabled} onClick={() => onEnd('cancel')}>
            {t('projectImport.drafts.cancel')}
          </QuietButton>
        )}
        {draft.canDelete && (
          <QuietButton icon={Trash2} isDisabled={isDisabled} onClick={() => onEnd('delete')}>
            {t('projectImport.drafts.delete')}
          </QuietButton>
        )}
      </div>
    </li>
  );
}

interface QuietButtonProps {
  readonly icon: LucideIcon;
  readonly isDisabled: boolean;
  readonly onClick: () => void;
  readonly children: string;
}

/** Where there is little room, its icon stands alone. */
function QuietButton({ icon: Icon, isDisabled, onClick, children }: QuietButtonProps) {
  return (
    <button type="button" className="quiet" title={children} disabled={isDisabled} onClick={onClick}>
      <Icon size={20} aria-hidden />
      <span>{children}</span>
    </button>
  );
}
