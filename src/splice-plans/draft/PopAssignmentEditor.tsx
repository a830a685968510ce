/*
 * Enters splices one at a time: the user picks an included cable, one of its tubes and optionally
 * a place on an EVS, then saves. `form` holds the current input and `kept` the values it starts
 * from; after a successful save `kept` is replaced, with the tube emptied and the rest retained.
 * `send` turns the checked input into one assignment and writes it with the plan's version. A
 * separate query loads the chosen EVS, which feeds the position choice and blocks saving onto an
 * occupied position.
 */
import { useQuery } from '@tanstack/react-query';
import { useRef, useState } from 'react';
import { apiPath, withQuery } from '../../core/api/apiPath.ts';
import { queryKeys } from '../../core/api/queryKeys.ts';
import { readQuery } from '../../core/api/readQuery.ts';
import { EvsDetail, type PopSplicePlan } from '../../core/contracts/splicePlans.ts';
import { CollapsibleSection } from '../../core/ui/CollapsibleSection.tsx';
import { TextArea } from '../../core/ui/TextArea.tsx';
import { RepeatableForm } from '../../editing/forms/RepeatableForm.tsx';
import { useVersionedForm } from '../../editing/forms/useVersionedForm.ts';
import { RemoteObjectPicker } from '../../editing/pickers/RemoteObjectPicker.tsx';
import { useFibreWrite } from '../../editing/writing/useFibreWrite.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { addPopSplices } from '../addPopSplices.ts';
import { useManualPlanning } from '../manualPlanning.ts';
import { usePlanCableNames } from '../usePlanCableNames.ts';
import { AssignmentSource } from './AssignmentSource.tsx';
import './draft.css';
import { EvsPositionChoice } from './EvsPositionChoice.tsx';
import { FreeTubeSelect } from './FreeTubeSelect.tsx';
import { PopAssignmentForm, startPopAssignment, toPopAssignment } from './popAssignmentForm.ts';

interface Props {
  readonly projectId: string;
  readonly popId: string;
  readonly plan: PopSplicePlan;
}

/**
 * Adds a single splice onto an EVS position to a draft. Everything but the tube stays filled in for the next
 * splice.
 */
export function PopAssignmentEditor({ projectId, popId, plan }: Props) {
  const { t } = useTexts();
  // Wraps `FreeTubeSelect`, which is given no ref of its own; the focus goes to the first select
  // found inside this element.
  const tube = useRef<HTMLDivElement>(null);
  const isManual = useManualPlanning();
  const { name } = usePlanCableNames();
  const write = useFibreWrite();
  const [kept, setKept] = useState(startPopAssignment);
  const form = useVersionedForm({
    values: kept,
    numbers: { page: { min: 1, max: 1_000_000, places: 0 } },
    contract: PopAssignmentForm,
    keptAs: `pop-splice:${plan.id}`,
    write,
    // Runs only after `form` has been assigned, which is why it may read it here. The values are
    // captured before the write, so `kept` later receives what was sent.
    send(input, then) {
      const { values } = form;
      // Spreading `false` adds nothing, so `deriveDependencies` is present only in manual
      // planning.
      const splice = {
        version: plan.version,
        ...(isManual && { deriveDependencies: true }),
        assignments: [toPopAssignment(input)],
      };
      write.mutate(addPopSplices(projectId, plan.id, splice), {
        ...then,
        // The page comes from the checked input, while the other fields keep the form's own
        // notation, with '' where the input has null. A late answer must not move the focus.
        onSuccess(answer, isLate) {
          setKept({ ...values, page: input.page, sourceTubeId: '' });
          then.onSuccess(answer);
          if (!isLate) tube.current?.querySelector('select')?.focus();
        },
      });
    },
  });
  // Takes the cable from `kept`, which holds that of the saved splice, rather than from the form,
  // where the user may already have chosen another.
  const created = form.created && { name: `${name(kept.cableId, '')} → EVS` };
  const { cableId, sourceTubeId, evsId, positionId, documentId } = form.values;
  const evs = useQuery({ ...evsQuery(projectId, popId, plan.id, evsId), enabled: evsId !== '' });
  const positions = evs.data?.cassettes.flatMap((cassette) => cassette.positions) ?? [];
  // An empty position id matches nothing, so a splice without a position can be saved; only the
  // tube is required by `canSave`. Until the EVS has loaded there are no positions, and none
  // counts as taken.
  const isTaken = positions.some(({ id, assignment }) => id === positionId && assignment !== null);

  return (
    <CollapsibleSection title={t('pop.addAssignment')} open className="splice-entry">
      <RepeatableForm
        form={{ ...form, created }}
        write={write}
        canSave={sourceTubeId !== '' && !isTaken}
        disabledReason={t('planning.chooseFirst')}
        isSecondary
        savedText={t('stage322.saved')}
      >
        <div className="splice-ends">
          <div className="stack">
            <RemoteObjectPicker
              projectId={projectId}
              kind="CableConnection"
              planId={plan.id}
              scope="INCLUDED"
              title={t('reziz.physicalCable')}
              value={cableId}
              onChange={(id) => form.change({ cableId: id ?? '', sourceTubeId: '' })}
              required
            />
            <div ref={tube}>
              <FreeTubeSelect
                kind="Pop"
                projectId={projectId}
                plan={plan}
                cableId={cableId}
                value={sourceTubeId}
                onChange={(id) => form.change({ sourceTubeId: id })}
              />
            </div>
          </div>
          <div className="stack">
            <EvsPositionChoice
              projectId={projectId}
              popId={popId}
              evs={evs}
              value={form.values}
              onChange={form.change}
            />
          </div>
        </div>
        <p className="soft">{t('pop.partialDraftHint')}</p>
        <label>
          {t('description')}
          <TextArea {...form.text('note')} rows={2} maxLength={4000} />
        </label>
        <AssignmentSource
          projectId={projectId}
          documentId={documentId}
          onDocument={(id) => form.change({ documentId: id, page: id && form.values.page })}
          page={form.number('page')}
          reference={form.text('reference')}
        />
      </RepeatableForm>
    </CollapsibleSection>
  );
}

/** Fetches an EVS with the plan's splices on its positions. */
function evsQuery(projectId: string, popId: string, planId: string, evsId: string) {
  // The query is disabled while no EVS is chosen, but `apiPath` throws if a segment is empty.
  const path = apiPath`/projects/${projectId}/pops/${popId}/evs/${evsId || 'none'}`;
  // The plan id is part of both the key and the request, because the same EVS can carry different
  // splices in different plans.
  return readQuery(queryKeys.reziz('evsPicker', evsId, planId), withQuery(path, { planId }), EvsDetail);
}
