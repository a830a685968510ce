import { useQuery } from '@tanstack/react-query';
import { useLayoutEffect } from 'react';
import { ApiError } from '../../../core/api/ApiError.ts';
import type { CableConnection } from '../../../core/contracts/cables.ts';
import type { CableSide } from '../../../core/contracts/enumerations.ts';
import type { TopologyInput, TopologyPreview } from '../../../core/contracts/technicalChanges.ts';
import { cleanLabel } from '../../../core/display/cleanLabel.ts';
import { nameObject } from '../../../core/display/nameObject.ts';
import { shortenUuid } from '../../../core/display/shortenUuid.ts';
import { CollapsibleSection } from '../../../core/ui/CollapsibleSection.tsx';
import { ignoreSecondTap } from '../../../core/ui/ignoreSecondTap.ts';
import { QueryState } from '../../../core/ui/QueryState.tsx';
import { RunButton } from '../../../core/ui/RunButton.tsx';
import { isStaleWrite } from '../../../editing/forms/useVersionedForm.ts';
import { useTexts } from '../../../translations/useTexts.ts';
import { PlanLinks } from '../../PlanLinks.tsx';
import { describeTube } from '../describeTube.ts';
import { allCableTubesQuery } from '../useCableTubes.ts';
import { TopologyFailure } from './TopologyFailure.tsx';

interface Props {
  readonly cable: CableConnection;
  readonly input: TopologyInput;
  readonly answer: TopologyPreview;
  /** The names of the selected objects and ducts as the pickers showed them, by id. */
  readonly labels: Readonly<Record<string, string>>;
  readonly isBusy: boolean;
  readonly error: unknown;
  readonly onStage: () => void;
  /** Requests the preview again. */
  readonly onReload: () => void;
  readonly onBack: () => void;
  readonly onCancel: () => void;
}

/** Shows what a change of a cable would affect, before the user stages it. */
export function TopologyReview(props: Props) {
  useLayoutEffect(ignoreSecondTap, []);
  const { cable, input, answer, labels, isBusy, error } = props;
  const { t } = useTexts();
  const { plans, completed, reserves, reserveCount = reserves.length, comments, conflicts } = answer;
  const isStale = isStaleWrite(error);
  return (
    <>
      <h3>{t('editing.review')}</h3>
      {input.replacementDesignation && (
        <Replaced
          title={t('reziz.designation')}
          former={cleanLabel(cable.cableDesignation, '')}
          next={input.replacementDesignation}
          newId={null}
        />
      )}
      <div className="cable-ends">
        <EndChange cable={cable} side="A" next={answer.a} labels={labels} />
        <EndChange cable={cable} side="B" next={answer.b} labels={labels} />
      </div>
      <p>
        <b>{t('stage322.impact', { plans: plans.length, completed, reserves: reserveCount, comments })}</b>
      </p>
      <PlanLinks projectId={cable.projectId} plans={plans} />
      <Reserves cable={cable} reserves={reserves} />
      <Comments comments={answer.commentDetails ?? []} />
      <p className="written">
        {t('editing.reason')}: {input.reason}
      </p>
      {conflicts.map((code) => (
        <TopologyFailure key={code} projectId={cable.projectId} error={new ApiError(409, code)} />
      ))}
      {conflicts.length === 0 && <p className="work-warning">{t('stage322.stageWarning')}</p>}
      <TopologyFailure projectId={cable.projectId} error={error} />
      <div className="actions">
        {isStale ? (
          <RunButton className="primary" isRunning={isBusy} onClick={props.onReload}>
            {t('editing.reload')}
          </RunButton>
        ) : (
          <RunButton
            className="primary"
            disabled={conflicts.length > 0}
            isRunning={isBusy}
            onClick={props.onStage}
          >
            {t('stage322.stageChange')}
          </RunButton>
        )}
        <button type="button" disabled={isBusy} onClick={props.onBack}>
          {t('editing.backToForm')}
        </button>
        <button type="button" disabled={isBusy} onClick={props.onCancel}>
          {t('cancel')}
        </button>
      </div>
    </>
  );
}

interface EndChangeProps extends Pick<Props, 'cable' | 'labels'> {
  readonly side: CableSide;
  readonly next: TopologyPreview['a'];
}

function EndChange({ cable, side, next, labels }: EndChangeProps) {
  const { t } = useTexts();
  const end = cable.ends.find((candidate) => candidate.side === side);
  const formerId = end?.endpoint.id ?? '';
  const formerName =
    labels[formerId] ??
    [
      nameObject({ label: end?.endpoint.label, kind: end?.endpoint.type ?? '' }),
      cleanLabel(end?.endpoint.address, ''),
    ]
      .filter(Boolean)
      .join(' · ');
  const formerDuct = [end?.bundle?.designation, end?.microduct?.number].filter((part) => part !== undefined);
  const nextDuct = labels[next.microductId ?? ''] ?? next.duct?.identifier ?? next.duct?.number;
  return (
    <div>
      <p className="soft">
        {t('reziz.end')} {side}
      </p>
      <Replaced
        former={formerName}
        next={
          next.id === formerId ? formerName : (labels[next.id] ?? nameObject({ label: next.label, kind: '' }))
        }
        newId={next.id === formerId ? null : next.id}
      />
      {(formerDuct.length > 0 || next.microductId !== null) && (
        <Replaced
          title={t('reziz.duct')}
          former={formerDuct.join(' · ')}
          next={nextDuct}
          newId={next.microductId === end?.microductId ? null : next.microductId}
        />
      )}
    </div>
  );
}

interface ReplacedProps {
  readonly title?: string;
  readonly former: string;
  readonly next: string | number | null | undefined;
  /** The id of the record that replaces the former one; null if there is none. */
  readonly newId: string | null;
}

function Replaced({ title, former, next, newId }: ReplacedProps) {
  const { primary, full } = shortenUuid(newId);
  return (
    <p>
      {title && `${title}: `}
      {former || '—'} → {newId ? <b>{next}</b> : (next ?? '—')}{' '}
      {newId && <small title={full}>{primary}</small>}
    </p>
  );
}

function Reserves({ cable, reserves }: Pick<Props, 'cable'> & Pick<TopologyPreview, 'reserves'>) {
  const { t } = useTexts();
  const tubes = useQuery({ ...allCableTubesQuery(cable), enabled: reserves.length > 0 });
  if (reserves.length === 0) return null;
  const nameById = new Map(tubes.data?.map((tube) => [tube.id, describeTube(tube, cable)]));
  return (
    <CollapsibleSection title={`${t('reziz.allocations.RESERVE')} · ${reserves.length}`} onDemand>
      <QueryState query={tubes} />
      {!tubes.isPending && (
        <ul className="reserves">
          {reserves.map(({ id, tubeId, note }) => (
            <li key={id}>
              {[nameById.get(tubeId) ?? shortenUuid(tubeId).primary, note].filter(Boolean).join(' · ')}
            </li>
          ))}
        </ul>
      )}
    </CollapsibleSection>
  );
}

function Comments({ comments }: { readonly comments: NonNullable<TopologyPreview['commentDetails']> }) {
  const { t } = useTexts();
  if (comments.length === 0) return null;
  return (
    <CollapsibleSection title={`${t('comments')} · ${comments.length}`} onDemand>
      {comments.map(({ id, text, author }) => (
        <blockquote key={id} className="written">
          {text} <small>{author.name}</small>
        </blockquote>
      ))}
    </CollapsibleSection>
  );
}
