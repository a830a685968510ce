import { keepPreviousData, useQuery } from '@tanstack/react-query';
import { Trash2 } from 'lucide-react';
import { useRef, useState } from 'react';
import type { CableTube } from '../../core/contracts/cables.ts';
import { CollapsibleSection } from '../../core/ui/CollapsibleSection.tsx';
import { ErrorAlert } from '../../core/ui/ErrorAlert.tsx';
import { IconButton } from '../../core/ui/IconButton.tsx';
import { PagedList } from '../../core/ui/PagedList.tsx';
import { RunButton } from '../../core/ui/RunButton.tsx';
import { takeLostFocus } from '../../core/ui/takeLostFocus.ts';
import { SavingNote } from '../../editing/writing/SavingNote.tsx';
import { useFibreWrite } from '../../editing/writing/useFibreWrite.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { type PlanKind, planKinds } from '../planKinds.ts';
import { isFree, namePlanTube, planTubesQuery } from '../planTubes.ts';
import { LocalReserveRange } from '../ranges/LocalReserveRange.tsx';
import { releaseReserve, reserveTubes } from '../reserveTubes.ts';
import { usePlanCableNames } from '../usePlanCableNames.ts';
import type { DraftPlan } from './DraftPlan.ts';
import './draft.css';

interface Props {
  readonly kind: PlanKind;
  readonly projectId: string;
  readonly plan: DraftPlan;
  readonly connectionId: string;
  readonly readOnly?: boolean;
}

/**
 * Shows a cable's tubes and which of them the plan keeps in reserve. Users can change the reserves unless
 * `readOnly`.
 */
export function LocalReserves(props: Props) {
  const { t } = useTexts();
  const { kind, projectId, plan, connectionId, readOnly = false } = props;
  return (
    <CollapsibleSection title={t(planKinds[kind].reserve)} onDemand>
      {!readOnly && (
        <LocalReserveRange
          projectId={projectId}
          planId={plan.id}
          connectionId={connectionId}
          cables={plan.cables}
          version={plan.version}
          pop={kind === 'Pop'}
        />
      )}
      {kind === 'Pop' && <p className="soft">{t('pop.reserveIndependentHint')}</p>}
      <TubeList {...props} readOnly={readOnly} />
    </CollapsibleSection>
  );
}

function TubeList({ kind, projectId, plan, connectionId, readOnly }: Props) {
  const { t } = useTexts();
  const { name } = usePlanCableNames();
  const section = useRef<HTMLElement>(null);
  const [page, setPage] = useState(1);
  const [tickedIds, setTickedIds] = useState<readonly string[]>([]);
  const write = useFibreWrite();
  const place = { kind, projectId, planId: plan.id, connectionId };
  const tubes = useQuery({
    ...planTubesQuery(place, page),
    placeholderData: keepPreviousData,
  });
  const takenIds = tubes.data?.items.filter((tube) => !isFree(tube)).map(({ id }) => id);
  if (takenIds?.some((id) => tickedIds.includes(id))) untick(takenIds);

  function untick(ids: readonly string[]) {
    setTickedIds((current) => current.filter((id) => !ids.includes(id)));
  }

  function reserve() {
    write.mutate(reserveTubes(place, plan.version, tickedIds), {
      onSuccess: () => untick(tickedIds),
    });
  }

  function release(reserveId: string) {
    write.mutate(releaseReserve(place, plan.version, reserveId), {
      onSuccess: () => takeLostFocus(section.current),
    });
  }

  return (
    <section
      ref={section}
      tabIndex={-1}
      className="stack tube-list"
      aria-label={`${t('reziz.tubes')}: ${name(connectionId, null)}`}
    >
      <PagedList query={tubes} page={page} onPage={setPage}>
        {(rows) => (
          <ul>
            {rows.map((tube) => (
              <li key={tube.id}>
                {!readOnly && isFree(tube) ? (
                  <label>
                    <input
                      type="checkbox"
                      checked={tickedIds.includes(tube.id)}
                      onChange={({ target }) =>
                        target.checked ? setTickedIds((ids) => [...ids, tube.id]) : untick([tube.id])
                      }
                    />
                    <span>
                      {namePlanTube(plan.cables, tube)}
                      {tube.reserveId && ` · ${t('reziz.allocations.RESERVE')}`}
                    </span>
                  </label>
                ) : (
                  <TakenTube
                    name={namePlanTube(plan.cables, tube)}
                    tube={tube}
                    isBusy={write.isPending}
                    onRelease={readOnly ? undefined : release}
                  />
                )}
              </li>
            ))}
          </ul>
        )}
      </PagedList>
      {write.isPending && <SavingNote />}
      <ErrorAlert error={write.error} />
      {!readOnly && (
        <RunButton isRunning={write.isPending} disabled={tickedIds.length === 0} onClick={reserve}>
          {t('reziz.reserveSelected', { count: tickedIds.length })}
        </RunButton>
      )}
    </section>
  );
}

interface TakenTubeProps {
  readonly name: string;
  readonly tube: CableTube;
  readonly isBusy: boolean;
  readonly onRelease: ((reserveId: string) => void) | undefined;
}

function TakenTube({ name, tube, isBusy, onRelease }: TakenTubeProps) {
  const { t } = useTexts();
  const { allocation = 'UNASSIGNED', reserveId } = tube;
  const text = `${name} · ${t(`reziz.allocations.${allocation}`)}`;
  return (
    <>
      <span>{text}</span>
      {onRelease && reserveId && (
        <IconButton
          icon={Trash2}
          label={`${t('delete')}: ${text}`}
          isRunning={isBusy}
          onPress={() => onRelease(reserveId)}
        />
      )}
    </>
  );
}
