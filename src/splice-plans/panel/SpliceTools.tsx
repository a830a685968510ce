import { Ellipsis, MessageSquare } from 'lucide-react';
import { useState } from 'react';
import type { User } from '../../core/contracts/accounts.ts';
import type { MuffeSpliceAssignment, PopSpliceAssignment } from '../../core/contracts/splicePlans.ts';
import { ObjectEditTools } from '../../editing/dialog/ObjectEditTools.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import { KvzReadyDependency } from '../progress/KvzReadyDependency.tsx';
import type { SplicePlan } from './planParts.ts';

interface Props {
  readonly projectId: string;
  readonly plan: SplicePlan;
  readonly assignment: MuffeSpliceAssignment | PopSpliceAssignment;
  /** The name of the splice. It tells the buttons of different splices apart for screen readers. */
  readonly label: string;
  readonly user: Pick<User, 'role'>;
  readonly onComment: () => void;
}

/**
 * Everything that can be done with a splice except completing it. The office's tools are collapsed to keep the list
 * short.
 */
export function SpliceTools({ projectId, plan, assignment, label, user, onComment }: Props) {
  const { t } = useTexts();
  const [isOpen, setIsOpen] = useState(false);
  const isAdmin = user.role === 'ADMIN';
  const canEdit = isAdmin && plan.status === 'DRAFT';
  const toolsText = t(isOpen ? 'muffePlan.hideDetails' : 'muffePlan.showDetails');
  return (
    <>
      <div className="splice-buttons">
        <button
          type="button"
          className="icon"
          title={t('addComment')}
          aria-label={`${t('addComment')}: ${label}`}
          onClick={onComment}
        >
          <MessageSquare size={20} aria-hidden />
        </button>
        {isAdmin && (
          <button
            type="button"
            className="icon"
            title={toolsText}
            aria-label={`${toolsText}: ${label}`}
            aria-expanded={isOpen}
            onClick={() => setIsOpen(!isOpen)}
          >
            <Ellipsis size={20} aria-hidden />
          </button>
        )}
      </div>
      {isOpen && (
        <ObjectEditTools projectId={projectId} kind="SpliceAssignment" id={assignment.id} canEdit={canEdit} />
      )}
      <KvzReadyDependency
        projectId={projectId}
        assignment={assignment}
        label={label}
        version={plan.version}
        editable={canEdit && isOpen}
      />
    </>
  );
}
