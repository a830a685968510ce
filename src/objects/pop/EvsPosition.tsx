import { MessageSquare } from 'lucide-react';
import { Link } from 'react-router';
import type { EvsDetail, PopSpliceAssignment } from '../../core/contracts/splicePlans.ts';
import { nameMentionedCable } from '../../core/display/nameMentionedCable.ts';
import { nameTube } from '../../core/display/nameTube.ts';
import { useCablesAt } from '../../editing/cables/useCablesAt.ts';
import { SpliceProgressToggle } from '../../splice-plans/progress/SpliceProgressToggle.tsx';
import { useTexts } from '../../translations/useTexts.ts';

interface Props {
  readonly projectId: string;
  readonly position: EvsDetail['cassettes'][number]['positions'][number];
  /** Names a splice, so that screen readers tell the controls of different splices apart. */
  readonly nameSplice: (assignment: PopSpliceAssignment) => string;
  readonly onComment: (assignment: PopSpliceAssignment) => void;
}

/** One half of a cassette: its fibres, and the splice that is planned there. */
export function EvsPosition({ projectId, position, nameSplice, onComment }: Props) {
  const { t } = useTexts();
  const { code, rezizFrom, rezizTo, assignment } = position;
  return (
    <li>
      <div className="grow">
        <h3>
          {t('pop.position')} {code}
          <small> · {t('pop.rezizRange', { from: rezizFrom, to: rezizTo })}</small>
        </h3>
        {assignment ? (
          <Splice projectId={projectId} assignment={assignment} label={nameSplice(assignment)} />
        ) : (
          <p className="soft">{t('pop.notAssigned')}</p>
        )}
      </div>
      {assignment && (
        <button
          type="button"
          className="icon"
          title={t('addComment')}
          aria-label={`${t('addComment')}: ${nameSplice(assignment)}`}
          onClick={() => onComment(assignment)}
        >
          <MessageSquare size={24} aria-hidden />
        </button>
      )}
    </li>
  );
}

interface SpliceProps {
  readonly projectId: string;
  readonly assignment: PopSpliceAssignment;
  readonly label: string;
}

function Splice({ projectId, assignment, label }: SpliceProps) {
  const { cable, sourceTube, popId } = assignment;
  const atPop = useCablesAt(projectId, { type: 'POP', id: popId });
  return (
    <>
      <Link to={`/projects/${projectId}/cables/${cable.id}`}>
        {nameMentionedCable(cable, atPop)} · {nameTube(sourceTube.number, undefined, 'source')}
      </Link>
      <SpliceProgressToggle projectId={projectId} assignment={assignment} label={label} active />
    </>
  );
}
