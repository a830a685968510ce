/*
 * Decides from the answer to the creation and from the session whether a project exists, then
 * shows either a link to it with its counts or the reason for the failure. The answer goes first,
 * and the session fills in whatever it lacks. Both outcomes offer to start a new import.
 */
import { ArrowRight } from 'lucide-react';
import type { ReactNode } from 'react';
import { Link } from 'react-router';
import type { AppliedCounts, ApplyResult, ImportSession } from '../../core/contracts/projectImports.ts';
import { FactList } from '../../core/ui/FactList.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import { nameOfImport } from './nameOfImport.ts';

interface Props {
  readonly session: ImportSession;
  /** The name that the project got instead of the one in its file. */
  readonly separateName: string | undefined;
  /** The answer to the creation. Undefined if the project was created in an earlier visit. */
  readonly applyResult: ApplyResult | undefined;
  /**
   * This takes precedence over the failure reason of the session, and is shown only on the failure
   * panel.
   */
  readonly errorMessage: string | undefined;
  readonly onStartNew: () => void;
}

/** Shows whether the project has been created, and how to continue. */
export function ResultStep({ session, separateName, applyResult, errorMessage, onStartNew }: Props) {
  const { t } = useTexts();
  const projectId = applyResult?.projectId ?? session.projectId;
  // Either source is enough: the answer counts even if the session passed in has not caught up,
  // and the session's status counts when there is no answer.
  const isCreated = applyResult?.applied === true || session.status === 'APPLIED';
  const newImport = (
    <button type="button" onClick={onStartNew}>
      {t('projectImport.nav.newImport')}
    </button>
  );
  // The link needs an id, so a creation without one is shown as a failure too. The loose
  // comparison covers both null and undefined.
  if (!isCreated || projectId == null) {
    return <Failure reason={errorMessage ?? session.failureReason}>{newImport}</Failure>;
  }
  return (
    <section className="panel">
      <div role="status" className="done-note">
        <h2>{t('projectImport.result.successTitle')}</h2>
      </div>
      <div className="actions">
        <Link to={`/projects/${projectId}`} className="button primary">
          {t('projectImport.result.openProject')}
          <ArrowRight size={20} aria-hidden />
        </Link>
        {newImport}
      </div>
      <Created
        name={nameOfImport(session, separateName)}
        counts={applyResult?.counts ?? session.summary.appliedCounts}
      />
      {applyResult?.idempotent && <p className="soft">{t('projectImport.result.idempotentNote')}</p>}
    </section>
  );
}

/**
 * The counts may be missing, in which case the name and status are still shown.
 */
interface CreatedProps {
  readonly name: string;
  readonly counts: AppliedCounts | null | undefined;
}

/**
 * Rows that depend on the counts pass on null or undefined if there are none, so that missing
 * counts aren't presented as zeros. Sums join both kinds of object: 3 KVz checklists and 2 Muffe
 * checklists give 5 installation tasks.
 */
function Created({ name, counts }: CreatedProps) {
  const { t } = useTexts();
  const cables = t('projectImport.preview.metrics.cables');
  const objects =
    counts &&
    `KVz: ${counts.kvzs} · Muffe: ${counts.muffes} · EVS: ${counts.evsUnits} · ${cables}: ${counts.cables}`;
  return (
    <FactList
      facts={[
        [t('projectImport.preview.projectName'), name],
        [t('projectImport.preview.validationStatus'), t('projectImport.result.statusCreated')],
        [t('projectImport.result.createdObjects'), objects],
        [t('projectImport.result.installTasks'), counts && counts.kvzChecklists + counts.muffeChecklists],
        [
          t('projectImport.result.spliceAssignments'),
          counts && counts.muffeAssignments + counts.popAssignments,
        ],
        [t('projectImport.result.reserves'), counts && counts.muffeReserves + counts.popReserves],
      ]}
    />
  );
}

interface FailureProps {
  /** A text, or the code of an error. */
  readonly reason: string | null | undefined;
  readonly children: ReactNode;
}

/**
 * The reason is first tried as an error code. If no text exists for it, it is shown as it stands,
 * so that a ready text passes through unchanged. An empty or missing reason leaves just the
 * general hint.
 */
function Failure({ reason, children }: FailureProps) {
  const { t, tFirst } = useTexts();
  return (
    <section className="panel">
      <div className="work-warning">
        <h2>{t('projectImport.result.failedTitle')}</h2>
      </div>
      <p>{t('projectImport.result.failedHint')}</p>
      {reason && <p role="alert">{tFirst([`projectImport.errors.${reason}`]) ?? reason}</p>}
      <div className="actions">{children}</div>
    </section>
  );
}
