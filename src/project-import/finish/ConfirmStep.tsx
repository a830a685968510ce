/*
 * Sums up an import and offers its approval, then the creation of its project. The rules for both
 * are in canApprove and canCreate, which are asked here for the reasons shown on the buttons. The
 * approved state is read from the session, so the form gives way to a note once the caller passes
 * an approved session. Nothing is sent from here: the plan status, the running requests and the
 * errors belong to the caller and change through its callbacks.
 */
import { useRef } from 'react';
import { TargetPlanStatus } from '../../core/contracts/importModel.ts';
import type { ImportDiff, ImportSession } from '../../core/contracts/projectImports.ts';
import { FactList } from '../../core/ui/FactList.tsx';
import { GatedButton } from '../../core/ui/GatedButton.tsx';
import { RunButton } from '../../core/ui/RunButton.tsx';
import { useFocusWhenLost } from '../../core/ui/useFocusWhenLost.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { estimateAutoTasks } from '../shared/estimateAutoTasks.ts';
import { canApprove, canCreate, isApproved } from './confirmation.ts';
import { nameOfImport } from './nameOfImport.ts';
import '../shared/importCounts.css';
import './finish.css';

interface Props {
  readonly session: ImportSession;
  readonly diff: ImportDiff;
  readonly warningsAcknowledged: boolean;
  /**
   * Left out, this counts as false, and the name below as empty.
   */
  readonly allowSeparateProjectCopy?: boolean;
  readonly separateProjectName?: string;
  /** The name that the project gets instead of the one in its file. */
  readonly separateName: string | undefined;
  /**
   * The caller keeps the choice; the select just shows it and reports changes.
   */
  readonly targetPlanStatus: TargetPlanStatus;
  readonly onTargetPlanStatusChange: (status: TargetPlanStatus) => void;
  readonly online: boolean;
  readonly approving: boolean;
  /**
   * This changes the text of the creation button, while the lock on the buttons also follows the
   * other requests.
   */
  readonly applying: boolean;
  /** Whether any write to the import is in flight. */
  readonly busy: boolean;
  /** Whether the request to create the project got no answer. */
  readonly unknownApplyOutcome: boolean;
  /**
   * This appears in the second panel, above the creation button or the status check. Undefined
   * shows nothing.
   */
  readonly errorMessage: string | undefined;
  readonly onApprove: () => void;
  readonly onApply: () => void;
  readonly onCheckStatus: () => void;
}

/** Creates the project in two steps: the approval fixes its content, then the project is created. */
export function ConfirmStep(props: Props) {
  const { t } = useTexts();
  const { session, allowSeparateProjectCopy = false, separateProjectName = '', errorMessage } = props;
  // This is what canApprove and canCreate judge by. isBusy joins both requests of this step with
  // any other write, so that approval and creation can't be started side by side; the buttons get
  // the same value as isRunning.
  const situation = {
    ...props,
    separateCopy: { isChosen: allowSeparateProjectCopy, name: separateProjectName },
    isOnline: props.online,
    isBusy: props.approving || props.applying || props.busy,
    isApplyInDoubt: props.unknownApplyOutcome,
  };
  // The approval removes the button that was just pressed, and the keyboard focus with it. The
  // note that replaces the form can take the focus, as its tabIndex of -1 lets code focus it
  // without adding a tab stop.
  const approved = useRef<HTMLParagraphElement>(null);
  useFocusWhenLost(approved, session.status);
  // A missing network and running requests aren't mentioned here: the notice above and the button show them.
  const decided = { ...situation, isOnline: true, isBusy: false };

  // Finds the reason by a second try that takes the warnings as acknowledged. If the approval is
  // possible then, the acknowledgement is all that is missing, and the text asks for it. If it
  // still isn't, something else is in the way and the general text is given. Undefined means that
  // there is nothing to explain.
  function missingForApproval() {
    if (canApprove(decided)) return undefined;
    const isUnread = canApprove({ ...decided, warningsAcknowledged: true });
    return t(`projectImport.validation.${isUnread ? 'acknowledgeRequired' : 'canContinueNo'}`);
  }
  // Before the approval the title of the first step serves as the reason, since that step comes
  // first. After it, any other obstacle gets the general text.
  function missingForCreation() {
    if (canCreate(decided)) return undefined;
    return t(
      isApproved(session) ? 'projectImport.validation.canContinueNo' : 'projectImport.confirm.step1Title',
    );
  }

  // While the outcome of the creation is unknown, the status check takes the place of the creation
  // button, so that a second creation can't be requested from here before the first one is
  // settled.
  return (
    <div className="import-confirm">
      <Summary session={session} name={nameOfImport(session, props.separateName)} />
      <section className="panel">
        <h2>{t('projectImport.confirm.step1Title')}</h2>
        {isApproved(session) ? (
          <p ref={approved} tabIndex={-1} role="status" className="done-note">
            {t('projectImport.confirm.approvedBadge')}
          </p>
        ) : (
          <Approval {...props} isBusy={situation.isBusy} disabledReason={missingForApproval()} />
        )}
      </section>
      <section className="panel">
        <h2>{t('projectImport.confirm.step2Title')}</h2>
        <p className="soft">{t('projectImport.confirm.step2Hint')}</p>
        {errorMessage !== undefined && <p role="alert">{errorMessage}</p>}
        {props.unknownApplyOutcome ? (
          <>
            <p role="status" className="work-warning">
              {t('projectImport.confirm.timeoutChecking')}
            </p>
            <RunButton
              className="primary"
              disabled={!props.online || props.busy}
              onClick={props.onCheckStatus}
            >
              {t('projectImport.confirm.checkStatusButton')}
            </RunButton>
          </>
        ) : (
          <div className="actions">
            <GatedButton
              className={isApproved(session) ? 'primary' : undefined}
              isRunning={situation.isBusy}
              disabled={!props.online}
              disabledReason={missingForCreation()}
              onClick={props.onApply}
            >
              {t(props.applying ? 'projectImport.confirm.creating' : 'projectImport.confirm.createButton')}
            </GatedButton>
          </div>
        )}
      </section>
    </div>
  );
}

/**
 * The numbers are those of the import's summary, not of a created project; the tasks are an
 * estimate derived from them.
 */
function Summary({ session, name }: { readonly session: ImportSession; readonly name: string }) {
  const { t } = useTexts();
  const { counts } = session.summary;
  // The total is split off so that tasks holds just the parts. They fill the placeholders of the
  // breakdown text, and splices also has a row of its own.
  const { total, ...tasks } = estimateAutoTasks(counts);
  return (
    <section className="panel">
      <h2>{t('projectImport.confirm.heading')}</h2>
      <FactList
        facts={[
          [t('projectImport.preview.projectName'), name],
          [t('projectImport.preview.sourceFile'), session.sourceFilename],
        ]}
      />
      <FactList
        className="import-counts"
        facts={[
          [t('projectImport.preview.metrics.kvz'), counts.kvzs],
          [t('projectImport.preview.metrics.muffe'), counts.muffes],
          [t('projectImport.preview.metrics.evs'), counts.evsUnits],
          [t('projectImport.preview.metrics.cables'), counts.cables],
        ]}
      />
      <FactList
        facts={[
          [t('projectImport.result.spliceAssignments'), tasks.splices],
          [t('projectImport.result.reserves'), counts.muffeReserves + counts.popReserves],
          [t('projectImport.confirm.autoTasks'), total],
        ]}
      />
      <small>{t('projectImport.confirm.autoTasksBreakdown', { ...tasks })}</small>
      <p className="soft">{t('projectImport.confirm.notStartedNotice')}</p>
    </section>
  );
}

/**
 * The satisfies clause makes the type check fail if a plan status is added without a text, while
 * the constant keeps its exact keys for t.
 */
const statusTexts = {
  APPROVED: 'projectImport.confirm.planApproved',
  DRAFT: 'projectImport.confirm.planDraft',
} as const satisfies Readonly<Record<TargetPlanStatus, string>>;

/**
 * isBusy is the joined value from ConfirmStep and thus wider than approving, which merely locks
 * the select and changes the button's text.
 */
interface ApprovalProps extends Props {
  readonly isBusy: boolean;
  readonly disabledReason: string | undefined;
}

/**
 * This is rendered only until the session is approved, so the plan status can't be changed here
 * afterwards. The select yields a plain string, which parse turns back into a TargetPlanStatus
 * before the caller gets it.
 */
function Approval(props: ApprovalProps) {
  const { t } = useTexts();
  const { targetPlanStatus, onTargetPlanStatusChange, approving, onApprove } = props;
  return (
    <>
      <label>
        {t('projectImport.confirm.planStatusLabel')}
        <select
          value={targetPlanStatus}
          disabled={approving}
          onChange={({ target }) => onTargetPlanStatusChange(TargetPlanStatus.parse(target.value))}
        >
          {(['APPROVED', 'DRAFT'] as const).map((status) => (
            <option key={status} value={status}>
              {t(statusTexts[status])}
            </option>
          ))}
        </select>
      </label>
      <div className="actions">
        <GatedButton
          className="primary"
          isRunning={props.isBusy}
          disabled={!props.online}
          disabledReason={props.disabledReason}
          onClick={onApprove}
        >
          {t(approving ? 'projectImport.confirm.approving' : 'projectImport.confirm.approveButton')}
        </GatedButton>
      </div>
    </>
  );
}
