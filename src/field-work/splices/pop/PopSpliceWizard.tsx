import { ArrowLeft } from 'lucide-react';
import { type ReactNode, useState } from 'react';
import type { PackageCable, SnapshotData } from '../../../core/contracts/offlinePackage.ts';
import type { SpliceOperationType } from '../../../core/contracts/operations.ts';
import type { WorkAssignment, WorkObject } from '../../../core/contracts/work.ts';
import { cleanLabel } from '../../../core/display/cleanLabel.ts';
import { nameSplicedTube } from '../../../core/display/nameSplicedTube.ts';
import { useFocusOnChange } from '../../../core/ui/useFocusOnChange.ts';
import type { QueuedOperation } from '../../../offline/offlineTypes.ts';
import { useTexts } from '../../../translations/useTexts.ts';
import { buildPopSpliceRows, type PopSpliceRow } from './buildPopSpliceRows.ts';
import { PopEquipmentFigure } from './PopEquipmentFigure.tsx';
import { PopEvsStep } from './PopEvsStep.tsx';
import { PopOverviewStep } from './PopOverviewStep.tsx';
import { PopSpliceStep } from './PopSpliceStep.tsx';
import './popWizard.css';

export interface PopSpliceWizardProps {
  readonly projectId: string;
  readonly projectName?: string;
  /** The POP as stored in the package, without queued splices and without outdated blocks (`releaseSplices`). */
  readonly task: WorkObject;
  readonly snapshot: SnapshotData;
  /** The cables at the POP. */
  readonly cables: readonly PackageCable[];
  /** The project's operations that the package doesn't include yet, and those that the server has refused. */
  readonly operations: readonly QueuedOperation[];
  /** Whether an action of the screen is running. Sync runs don't count. */
  readonly busy: boolean;
  /** The URL of the technical plan on the server's screen, only for administrators. */
  readonly adminHref?: string;
  /** Resolves to false if the step couldn't be stored. */
  readonly onExecute: (operationType: SpliceOperationType, assignment: WorkAssignment) => Promise<boolean>;
  /** Renders the buttons for a photo of the splice and for a comment on it. */
  readonly renderEvidence: (assignment: WorkAssignment) => ReactNode;
}

/** Guides a crew through the splices at a POP in three steps: choose an EVS, choose a splice, record it. */
export function PopSpliceWizard(props: PopSpliceWizardProps) {
  return <Steps key={props.task.id} {...props} />;
}

interface Selection {
  readonly evs?: number;
  readonly assignmentId?: string;
}

function Steps(props: PopSpliceWizardProps) {
  const { task, snapshot, cables, operations } = props;
  const { t } = useTexts();
  const [{ evs, assignmentId }, setSelection] = useState<Selection>({});
  const [isSaving, setIsSaving] = useState(false);
  /** The splice that the crew is being asked about. */
  const [asked, setAsked] = useState<PopSpliceRow>();
  const splices = buildPopSpliceRows(task, snapshot, operations);
  const row = splices.rows.find(({ id }) => id === assignmentId) ?? (asked && withdraw(asked));
  const heading = useFocusOnChange<HTMLHeadingElement>(`${evs}/${row?.id}`);

  const [step, title, picture] = row
    ? ([3, nameSplicedTube(row.raw, 'source', cables), 'cassette'] as const)
    : evs === undefined
      ? ([1, cleanLabel(task.label, 'PoP'), 'odf'] as const)
      : ([2, `EVS ${evs}`, 'drawer'] as const);
  const back = t(step === 2 ? 'popVisual.backOverview' : 'popVisual.backEvs');

  return (
    <section className="panel pop-wizard" id="field-splices">
      {step > 1 && (
        <button
          type="button"
          className="icon back"
          title={back}
          aria-label={back}
          disabled={isSaving}
          onClick={() => setSelection(step === 2 ? {} : { evs })}
        >
          <ArrowLeft size={24} aria-hidden />
        </button>
      )}
      <div className="title">
        <p className="eyebrow">{t('popVisual.step', { step })}</p>
        <h2 ref={heading} tabIndex={-1}>
          {title}
        </h2>
      </div>
      <PopEquipmentFigure kind={picture} />
      {row ? (
        <PopSpliceStep
          key={row.id}
          {...props}
          row={row}
          isConfirming={asked !== undefined}
          onConfirming={(isConfirming) => setAsked(isConfirming ? row : undefined)}
          isSaving={isSaving}
          onSaving={setIsSaving}
        />
      ) : evs === undefined ? (
        <PopOverviewStep {...props} splices={splices} onSelect={(chosen) => setSelection({ evs: chosen })} />
      ) : (
        <PopEvsStep
          key={evs}
          evs={evs}
          popId={task.id}
          rows={splices.rows.filter(({ mapped, evs: number }) => mapped && number === evs)}
          cables={cables}
          freePositions={snapshot.fieldPlan?.freePositions}
          onSelect={(id) => setSelection({ evs, assignmentId: id })}
        />
      )}
    </section>
  );
}

/** Blocks a splice that a new plan no longer contains. It stays visible until the crew has read the reason. */
function withdraw(row: PopSpliceRow): PopSpliceRow {
  return { ...row, state: 'blocked', reason: 'OFFLINE_PLAN_CHANGED', canStart: false, canComplete: false };
}
