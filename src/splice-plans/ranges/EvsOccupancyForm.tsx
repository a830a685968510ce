import { useQuery } from '@tanstack/react-query';
import { useEffect, useEffectEvent } from 'react';
import { apiPath } from '../../core/api/apiPath.ts';
import { searchAnswer } from '../../core/api/findWritten.ts';
import { serverWrite } from '../../core/api/serverWrite.ts';
import { OccupancyInput, type PlanningEvs } from '../../core/contracts/planning.ts';
import { TextArea } from '../../core/ui/TextArea.tsx';
import { editPath } from '../../editing/dialog/editObject.ts';
import { useVersionedForm } from '../../editing/forms/useVersionedForm.ts';
import { VersionedForm } from '../../editing/forms/VersionedForm.tsx';
import { askForReason, isReason } from '../../editing/reason/isReason.ts';
import { useServerWrite } from '../../editing/writing/useServerWrite.ts';
import { useTexts } from '../../translations/useTexts.ts';
import type { planningEvsQuery } from './planningEvsQuery.ts';

interface Props {
  readonly projectId: string;
  readonly evsQuery: ReturnType<typeof planningEvsQuery>;
  readonly onConfirmed?: () => void;
}

/**
 * Lets the user confirm that the recorded occupancy of an EVS is the real one. Before that, no tubes can be placed
 * on it automatically.
 */
export function EvsOccupancyForm({ projectId, evsQuery, onConfirmed }: Props) {
  const { data: evs } = useQuery(evsQuery);
  const isConfirmed = Boolean(evs?.occupancyConfirmedAt);
  // The form can't report this itself: the refetched EVS can close it before its write has ended.
  const reportConfirmed = useEffectEvent(() => onConfirmed?.());
  useEffect(() => {
    if (isConfirmed) reportConfirmed();
  }, [isConfirmed]);
  if (!evs || isConfirmed) return null;
  return <OccupancyForm projectId={projectId} evsQuery={evsQuery} evs={evs} />;
}

interface FormProps extends Omit<Props, 'onConfirmed'> {
  readonly evs: PlanningEvs;
}

function OccupancyForm({ projectId, evsQuery, evs }: FormProps) {
  const { t } = useTexts();
  const write = useServerWrite('fibre');
  const path = apiPath`/projects/${projectId}/planning/evs/${evs.id}/confirm-occupancy`;
  const isConfirmed = searchAnswer(evsQuery, (now) => (now?.occupancyConfirmedAt ? now : undefined));
  const form = useVersionedForm({
    values: { reason: '', confirmed: false },
    version: evs.version,
    contract: OccupancyInput,
    keptAs: `evs-occupancy:${evs.id}`,
    write,
    send: (input, then) =>
      write.mutate(
        serverWrite<OccupancyInput>('POST', path, input, isConfirmed, {
          versionOf: editPath({ projectId, kind: 'Evs', id: evs.id }),
        }),
        then,
      ),
  });
  const { reason, confirmed } = form.values;
  return (
    <VersionedForm
      form={form}
      canSave={confirmed && isReason(reason)}
      disabledReason={t(askForReason(reason) ?? 'planning.confirmFirst')}
      saveLabel={t('manualPlanning.confirmEvs')}
    >
      <p className="work-warning">{t('manualPlanning.reviewEvs')}</p>
      <label>
        {t('planning.reason')}
        <TextArea {...form.text('reason')} minLength={3} maxLength={4000} required />
      </label>
      <label>
        <input {...form.check('confirmed')} required />
        {t('manualPlanning.confirmEvs')}
      </label>
    </VersionedForm>
  );
}
