import { ArrowLeftRight } from 'lucide-react';
import type { CableConnection } from '../../../core/contracts/cables.ts';
import { type CableSide, EndpointType, PlanCableRole } from '../../../core/contracts/enumerations.ts';
import type { TopologyInput } from '../../../core/contracts/technicalChanges.ts';
import { formatReading } from '../../../core/display/decimals.ts';
import { TextArea } from '../../../core/ui/TextArea.tsx';
import { TextField } from '../../../core/ui/TextField.tsx';
import { kindOfEnd } from '../../../editing/cables/kindOfEnd.ts';
import type { useVersionedForm } from '../../../editing/forms/useVersionedForm.ts';
import { RemoteObjectPicker } from '../../../editing/pickers/RemoteObjectPicker.tsx';
import { useTexts } from '../../../translations/useTexts.ts';
import { type ChosenEnd, chooseObject, chooseType, swapSides, type TopologyValues } from './topologyForm.ts';

interface Props {
  readonly cable: CableConnection;
  readonly form: ReturnType<typeof useVersionedForm<TopologyValues, TopologyInput>>;
  readonly onLabel: (id: string, label: string) => void;
}

/** The objects and ducts at the new ends of a cable, and the reason for the change. */
export function TopologyFields({ cable, form, onLabel }: Props) {
  const { t, locale } = useTexts();
  const { projectId, ends } = cable;
  const { values, change } = form;
  const endFields = (side: CableSide, end: ChosenEnd, choose: (end: ChosenEnd) => void) => {
    const marker = formatReading(ends.find((candidate) => candidate.side === side)?.marker, locale);
    return (
      <fieldset className="stack">
        <legend>
          {t('reziz.end')} {side}{' '}
          <small>
            {t('reziz.marker')}: {marker || '—'}
          </small>
        </legend>
        <label>
          {t('reziz.objectType')}
          <select
            value={end.type}
            onChange={({ target }) => choose(chooseType(EndpointType.parse(target.value)))}
          >
            {EndpointType.options.map((type) => (
              <option key={type} value={type}>
                {t(`reziz.object.${type}`)}
              </option>
            ))}
          </select>
        </label>
        <RemoteObjectPicker
          key={end.type}
          projectId={projectId}
          kind={kindOfEnd[end.type]}
          value={end.id}
          onChange={(id) => choose(chooseObject(end, id))}
          title={t('stage322.endpointObject')}
          required
          isInvalid={form.problem !== undefined && end.id === ''}
          onLabel={onLabel}
        />
        <RemoteObjectPicker
          projectId={projectId}
          kind="Microduct"
          value={end.microductId ?? ''}
          onChange={(microductId) => choose({ ...end, microductId })}
          title={t('editing.objects.Microduct')}
          onLabel={onLabel}
        />
      </fieldset>
    );
  };

  return (
    <>
      <div className="cable-ends">
        {endFields('A', values.a, (a) => change({ a }))}
        {endFields('B', values.b, (b) => change({ b }))}
      </div>
      {values.a.type !== 'MUFFE' && values.b.type !== 'MUFFE' && (
        <p role="status" className="work-warning">
          {t('errors.UNSUPPORTED_ENDPOINT_PAIR')}
        </p>
      )}
      <div className="actions">
        <button type="button" onClick={() => change(swapSides(values))}>
          <ArrowLeftRight size={20} aria-hidden />
          {t('stage322.swapSides')}
        </button>
        <label>
          <input {...form.check('orientationConfirmed')} />
          {t('stage322.confirmOrientation')}
        </label>
      </div>
      {values.mode === 'REPLACE' && (
        <TextField
          label={t('reziz.designation')}
          {...form.text('replacementDesignation')}
          maxLength={200}
          required
        />
      )}
      <label>
        {t('reziz.role')}
        <select {...form.text('newRole')} required>
          <option value="">{t('reziz.choose')}</option>
          {PlanCableRole.options.map((role) => (
            <option key={role} value={role}>
              {t(`reziz.roles.${role}`)}
            </option>
          ))}
        </select>
      </label>
      <label>
        <input {...form.check('reserveNewEnds')} required />
        {t('stage322.explicitReserve')}
      </label>
      <label>
        {t('editing.reason')}
        <TextArea {...form.text('reason')} maxLength={4000} required />
      </label>
    </>
  );
}
