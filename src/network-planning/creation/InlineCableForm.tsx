import { useQueryClient } from '@tanstack/react-query';
import { ChevronRight } from 'lucide-react';
import { type ComponentProps, useId, useState } from 'react';
import { refreshQueryFamilies } from '../../core/api/refreshQueries.ts';
import { Created } from '../../core/contracts/created.ts';
import type { PlanningCable } from '../../core/contracts/networkPlanning.ts';
import { readAnswer } from '../../core/contracts/readAnswer.ts';
import { readDecimal } from '../../core/display/decimals.ts';
import { ariaDisabledWhile } from '../../core/ui/ariaDisabledWhile.ts';
import { DecimalField } from '../../core/ui/DecimalField.tsx';
import { QueryState } from '../../core/ui/QueryState.tsx';
import { RunButton } from '../../core/ui/RunButton.tsx';
import { SavingForm } from '../../core/ui/SavingForm.tsx';
import { type CableFieldsBut, fibreCountLimits, USUAL_FIBRE_COUNT } from '../../editing/cables/cableForm.ts';
import { CreatedNote } from '../../editing/forms/CreatedNote.tsx';
import { useDraftState } from '../../editing/forms/useDraftState.ts';
import { useMarkDraftDirty } from '../../editing/forms/useMarkDraftDirty.ts';
import { CableColorDot } from '../../splice-plans/CableColorDot.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import { namePlanningCable } from '../namePlanningCable.ts';
import { PlanningErrorBanner } from '../PlanningErrorBanner.tsx';
import { CableLookFields } from './CableLookFields.tsx';
import { useCablesBetween } from './useCablesBetween.ts';
import {
  CableLook,
  type NetworkPoint,
  routeCable,
  useNetworkCable,
  usualFibreCounts,
} from './useNetworkCable.ts';
import { type ChoosablePoint, pointKey, useNetworkPoints } from './useNetworkPoints.ts';

interface Props {
  readonly projectId: string;
  /** Part of the draft's key, so that each place that shows the form has its own draft. */
  readonly context: string;
  /** The ends of the cable that are already known. The user can't change them. */
  readonly source?: NetworkPoint | undefined;
  readonly target?: NetworkPoint | undefined;
  /** Called with the chosen existing cable, or with the new one once lists and workspaces are refreshed. */
  readonly onDone: (cable: Pick<PlanningCable, 'id'>) => void;
  readonly onCancel: () => void;
}

/** Lays a cable within a planning screen. If cables already join both points, offers these first. */
export function InlineCableForm(props: Props) {
  const { t } = useTexts();
  const { state, points } = useNetworkPoints(props.projectId);
  return (
    <section className="panel">
      <h2 ref={takeFocus} tabIndex={-1}>
        {t('simplePlanning.addCable')}
      </h2>
      {points && <CableForm {...props} points={points} />}
      {state && <QueryState query={state} />}
      {!points && (
        <div className="actions">
          <button type="button" onClick={props.onCancel}>
            {t('cancel')}
          </button>
        </div>
      )}
    </section>
  );
}

/** Focuses the heading, since the button that opened the form has disappeared. */
function takeFocus(heading: HTMLElement | null) {
  heading?.focus();
}

interface CableDraft {
  readonly source: string;
  readonly target: string;
  readonly capacity: string;
  /** Number of fibres if `capacity` is `OTHER`. */
  readonly custom: string;
  readonly color: string;
  readonly designation: string;
}

const emptyDraft: CableDraft = {
  source: '',
  target: '',
  capacity: String(USUAL_FIBRE_COUNT),
  custom: '',
  color: '',
  designation: '',
};

const OTHER = 'other';

interface FormProps extends Props {
  readonly points: readonly ChoosablePoint[];
}

function CableForm(props: FormProps) {
  const { projectId, context, points, onDone, onCancel } = props;
  const { t } = useTexts();
  const cache = useQueryClient();
  const key = `new-cable:${projectId}${context}`;
  const [draft, setDraft, forgetSent, discard] = useDraftState(key, () => emptyDraft);
  const [newBetween, setNewBetween] = useState<string>();
  const [wasSent, setWasSent] = useState(false);
  /** A cable that was saved after the user had begun to describe another one in the form. */
  const [laid, setLaid] = useState<{ readonly id: string; readonly between: readonly NetworkPoint[] }>();

  const findPoint = (fixed: NetworkPoint | undefined, chosen: string) =>
    points.find((point) => point.key === (fixed ? pointKey(fixed) : chosen));
  const source = findPoint(props.source, draft.source);
  const target = findPoint(props.target, draft.target);
  const route = source && target && routeCable(projectId, source, target);
  const { write, lay, wantAnother } = useNetworkCable(projectId);
  const release = useMarkDraftDirty(key, write.isPending || draft.color !== '' || draft.designation !== '');

  const cables = useCablesBetween(projectId, source, target);
  const existing = (route && cables?.data?.filter((cable) => joins(cable, source, target))) ?? [];
  const pair = `${source?.key} ${target?.key}`;
  const isOffered = existing.length > 0 && newBetween !== pair;
  const look = CableLook.safeParse({
    rezizCount: readDecimal(draft.capacity === OTHER ? draft.custom : draft.capacity, fibreCountLimits),
    cableColor: draft.color,
    cableDesignation: draft.designation,
  } satisfies CableFieldsBut<'fibersPerTube' | 'origin' | 'cableNote'>);
  const besideLaid = useCablesBetween(projectId, ...(laid?.between ?? []))?.data ?? [];
  const laidCable = besideLaid.find(({ id }) => id === laid?.id);

  function change(fields: Partial<CableDraft>) {
    setDraft((current) => ({ ...current, ...fields }));
  }

  function addAnother() {
    wantAnother(existing);
    setNewBetween(pair);
  }

  function use(cable: Pick<PlanningCable, 'id'>) {
    release();
    discard();
    // A colleague may have laid the cable since the workspace was fetched.
    void refreshQueryFamilies(cache, ['reziz']);
    onDone(cable);
  }

  function save() {
    setWasSent(true);
    if (!route || !look.success || write.isPending) return;
    setLaid(undefined);
    // After a lost answer, the new cable may appear among the existing ones. Keeps the form open in this case.
    setNewBetween(pair);
    lay(route, look.data, {
      createdName: look.data.cableDesignation ?? undefined,
      onStored(answer) {
        const isAll = forgetSent();
        if (isAll) release();
        else setLaid({ ...readAnswer(Created, answer), between: [source, target] });
        return isAll;
      },
      onSuccess: (answer) => onDone(readAnswer(Created, answer)),
    });
  }

  function saveText() {
    if (write.isPending) return t('saving');
    return t(laidCable ? 'lateSuccess.createAnother' : 'planningFlow.saveCable');
  }

  return (
    <SavingForm
      isSaving={write.isPending}
      onSubmit={save}
      fields={
        <div className="stack">
          <div className="fields">
            <PointSelect
              label={t('simplePlanning.sourcePoint')}
              points={points}
              value={source?.key ?? ''}
              disabled={props.source !== undefined}
              onChange={({ target: { value } }) => change({ source: value })}
            />
            <PointSelect
              label={t('simplePlanning.targetPoint')}
              points={points}
              value={target?.key ?? ''}
              disabled={props.target !== undefined}
              onChange={({ target: { value } }) => change({ target: value })}
            />
          </div>
          {isOffered ? (
            <>
              <h3>{t('planningFlow.existingCable')}</h3>
              <ul className="rows point-choices cable-offers">
                {existing.map((cable) => (
                  <li key={cable.id}>
                    <button type="button" onClick={() => use(cable)}>
                      <CableColorDot color={cable.cableColor} />
                      <span className="grow">
                        {t('planningFlow.useCable')}
                        <small>{namePlanningCable(cable, source?.id ?? '', existing)}</small>
                      </span>
                      <ChevronRight size={20} aria-hidden />
                    </button>
                  </li>
                ))}
              </ul>
              <button type="button" onClick={addAnother}>
                {t('planningFlow.anotherCable')}
              </button>
            </>
          ) : (
            <div className="fields">
              <label>
                {t('simplePlanning.capacity')}
                <select
                  value={draft.capacity}
                  onChange={({ target: { value } }) => change({ capacity: value })}
                >
                  {usualFibreCounts.map((count) => (
                    <option key={count} value={count}>
                      {count}F
                    </option>
                  ))}
                  <option value={OTHER}>{t('planningFlow.otherCapacity')}</option>
                </select>
              </label>
              {draft.capacity === OTHER && (
                <DecimalField
                  label={t('reziz.rezizCount')}
                  value={draft.custom}
                  limits={fibreCountLimits}
                  hint={t('pop.twelveRezizHint')}
                  isInvalid={wasSent && !look.success}
                  required
                  onChange={(custom) => change({ custom })}
                />
              )}
              {existing.length > 0 && <p role="status">{t('reziz.secondCable')}</p>}
              <CableLookFields
                color={{
                  value: draft.color,
                  onChange: ({ target: { value } }) => change({ color: value }),
                }}
                designation={{
                  value: draft.designation,
                  onChange: ({ target: { value } }) => change({ designation: value }),
                }}
              />
            </div>
          )}
        </div>
      }
    >
      {!isOffered && <p className="soft">{t('planningFlow.cableCreation')}</p>}
      <PlanningErrorBanner error={write.error} />
      {cables?.error && <QueryState query={cables} />}
      {laidCable && (
        <CreatedNote created={{ name: namePlanningCable(laidCable, source?.id ?? '', besideLaid) }} />
      )}
      <div className="actions">
        {!isOffered && (
          <RunButton
            type="submit"
            className="primary"
            isRunning={write.isPending}
            disabled={!route || !cables?.data}
          >
            {saveText()}
          </RunButton>
        )}
        {laidCable && (
          <button type="button" onClick={() => use(laidCable)}>
            {t('planningFlow.useCable')}
          </button>
        )}
        <button type="button" onClick={onCancel} {...ariaDisabledWhile(write.isPending)}>
          {t('cancel')}
        </button>
      </div>
    </SavingForm>
  );
}

interface PointSelectProps extends ComponentProps<'select'> {
  readonly label: string;
  readonly points: readonly ChoosablePoint[];
}

function PointSelect({ label, points, ...attributes }: PointSelectProps) {
  const { t } = useTexts();
  const id = useId();
  return (
    <label htmlFor={id}>
      {label}
      <select id={id} required {...attributes}>
        <option value="">{t('topology.choose')}</option>
        {points.map((point) => (
          <option key={point.key} value={point.key}>
            {point.label}
          </option>
        ))}
      </select>
    </label>
  );
}

function joins({ ends }: PlanningCable, source: NetworkPoint, target: NetworkPoint): boolean {
  return [source, target].every(({ type, id }) =>
    ends.some(({ endpoint }) => endpoint.type === type && endpoint.id === id),
  );
}
