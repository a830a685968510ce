/*
 * Shows the cables of a draft, whether of a closure or a POP, and lets the user remove one or
 * include another. Both actions go through the single `write` created in `PlanCables`, so one
 * saving note and one error alert serve them both. Neither action edits the list itself: the rows
 * follow `plan`, which the parent passes in anew once the draft has changed. A removal is sent at
 * once for a cable without splices or reserves, and otherwise only after the dialog is confirmed.
 */
import { Trash2 } from 'lucide-react';
import { type ReactNode, useState } from 'react';
import { PlanCableRole } from '../../core/contracts/enumerations.ts';
import { CollapsibleSection } from '../../core/ui/CollapsibleSection.tsx';
import { ConfirmDialog } from '../../core/ui/ConfirmDialog.tsx';
import { ErrorAlert } from '../../core/ui/ErrorAlert.tsx';
import { focusParentOnUnmount } from '../../core/ui/focusParentOnUnmount.ts';
import { IconButton } from '../../core/ui/IconButton.tsx';
import { RunButton } from '../../core/ui/RunButton.tsx';
import { CableLabel } from '../../editing/cables/CableLabel.tsx';
import { RemoteObjectPicker } from '../../editing/pickers/RemoteObjectPicker.tsx';
import { SavingNote } from '../../editing/writing/SavingNote.tsx';
import { useFibreWrite } from '../../editing/writing/useFibreWrite.ts';
import type { ServerWriting } from '../../editing/writing/useServerWrite.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { excludeCable, includeCable } from '../includeCable.ts';
import type { PlanKind } from '../planKinds.ts';
import { usePlanCableNames } from '../usePlanCableNames.ts';
import type { DraftCable, DraftPlan } from './DraftPlan.ts';
import './draft.css';

interface Props {
  readonly kind: PlanKind;
  readonly projectId: string;
  /** The closure or POP of the plan. Each cable is described by where it leads from there. */
  readonly ownerId: string;
  readonly plan: DraftPlan;
  /** Rendered below each cable. */
  readonly children: (connectionId: string) => ReactNode;
}

/** The cables of a draft with their reserves, and the form that includes another cable. */
export function PlanCables({ kind, projectId, ownerId, plan, children }: Props) {
  const { t } = useTexts();
  const write = useFibreWrite();
  const { name } = usePlanCableNames();
  const [askedId, setAskedId] = useState('');
  // Looked up in the current plan on each render instead of being stored, so the dialog shows
  // up-to-date counts and closes by itself if the cable disappears from the draft. The empty id
  // matches no cable and keeps it closed.
  const asked = plan.cables.find(({ connectionId }) => connectionId === askedId);

  // Called from the row for an unused cable and from the dialog for a used one. Clearing the asked
  // id closes the dialog before the answer arrives; an error then appears in the alert below the
  // list.
  function remove({ connectionId }: DraftCable) {
    setAskedId('');
    const place = { kind, projectId, planId: plan.id, connectionId };
    write.mutate(excludeCable(place, plan.version));
  }

  return (
    <CollapsibleSection title={t('reziz.planCables')} open>
      <section aria-label={t('reziz.planCables')}>
        <ul className="rows plan-cables">
          {plan.cables.map((cable) => (
            <li key={cable.connectionId} ref={focusParentOnUnmount}>
              <div className="grow">
                <CableName cable={cable} ownerId={ownerId} />
                <small>{t('reziz.allocationCounts', countTubes(cable))}</small>
              </div>
              <IconButton
                icon={Trash2}
                label={`${t('delete')}: ${name(cable.connectionId, cable.cable.cableDesignation)}`}
                isRunning={write.isPending}
                onPress={() => (holdsWork(cable) ? setAskedId(cable.connectionId) : remove(cable))}
              />
              {children(cable.connectionId)}
            </li>
          ))}
        </ul>
      </section>
      {write.isPending && <SavingNote />}
      <ErrorAlert error={write.error} />
      <CableInclusion kind={kind} projectId={projectId} plan={plan} write={write} />
      {asked && (
        <ConfirmDialog title={t('delete')} onConfirm={() => remove(asked)} onCancel={() => setAskedId('')}>
          <p>
            <CableName cable={asked} ownerId={ownerId} />
          </p>
          <p>{t('reziz.allocationCounts', countTubes(asked))}</p>
        </ConfirmDialog>
      )}
    </CollapsibleSection>
  );
}

/**
 * Serves the row and the dialog alike, so both describe a cable in the same words. The role is
 * appended only if the cable has one.
 */
function CableName({
  cable: { role, cable },
  ownerId,
}: {
  readonly cable: DraftCable;
  readonly ownerId: string;
}) {
  const { t } = useTexts();
  const { nameBesideEnds } = usePlanCableNames();
  return (
    <>
      <CableLabel cable={cable} objectId={ownerId} name={nameBesideEnds(cable)} />
      {role && ` · ${t(`reziz.roles.${role}`)}`}
    </>
  );
}

interface InclusionProps extends Pick<Props, 'kind' | 'projectId' | 'plan'> {
  readonly write: ServerWriting;
}

function CableInclusion({ kind, projectId, plan, write }: InclusionProps) {
  const { t } = useTexts();
  const [chosenId, setChosenId] = useState('');
  // Unlike the cable, the role is not cleared after an inclusion, so it still applies to the next
  // cable.
  const [role, setRole] = useState<PlanCableRole>('INCOMING');
  // Clears the choice once the cable is included, even if another user has done that.
  const isThere = plan.cables.some(({ connectionId }) => connectionId === chosenId);
  // Setting state during rendering makes React render this component again straight away. It
  // cannot loop, because the empty id matches no cable and `isThere` is false the second time.
  if (isThere) setChosenId('');

  // Only a closure's cable is sent with a role. For a POP the select is not shown, so the
  // untouched `INCOMING` has to stay out of the input.
  function include() {
    const { version } = plan;
    const input = kind === 'Muffe' ? { version, role } : { version };
    const place = { kind, projectId, planId: plan.id, connectionId: chosenId };
    write.mutate(includeCable(place, input));
  }

  return (
    <div className="cable-inclusion">
      <RemoteObjectPicker
        projectId={projectId}
        kind="CableConnection"
        planId={plan.id}
        scope="AVAILABLE"
        title={t('reziz.physicalCable')}
        value={chosenId}
        onChange={(id) => setChosenId(id ?? '')}
        disabled={write.isPending}
      />
      {kind === 'Muffe' && (
        <label>
          {t('reziz.role')}
          <select value={role} onChange={({ target }) => setRole(PlanCableRole.parse(target.value))}>
            {PlanCableRole.options.map((option) => (
              <option key={option} value={option}>
                {t(`reziz.roles.${option}`)}
              </option>
            ))}
          </select>
        </label>
      )}
      <RunButton isRunning={write.isPending} disabled={chosenId === ''} onClick={include}>
        {t('reziz.includeCable')}
      </RunButton>
    </div>
  );
}

/**
 * Picks just the three numbers that the text needs, for example 1 assigned, 0 reserved and 29
 * unallocated.
 */
function countTubes({ assigned, reserved, unallocated }: DraftCable) {
  return { assigned, reserved, unallocated };
}

/** Whether the draft would lose splices or reserves if the cable were removed. */
function holdsWork({ assigned, reserved }: DraftCable): boolean {
  // With 1 assigned and 0 reserved the sum is 1 and the user is asked first; with 30 unallocated
  // tubes and nothing else it is 0 and the cable is removed at once.
  return assigned + reserved > 0;
}
