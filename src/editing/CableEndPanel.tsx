import { type FormEvent, useId, useRef } from 'react';
import { ApiError } from '../core/api/ApiError.ts';
import { apiPath } from '../core/api/apiPath.ts';
import type { CableConnection, CableEnd } from '../core/contracts/cables.ts';
import { formatReading, readDecimal } from '../core/display/decimals.ts';
import { DecimalField } from '../core/ui/DecimalField.tsx';
import { ErrorAlert } from '../core/ui/ErrorAlert.tsx';
import { useDirtyFlag } from '../core/ui/useDirtyFlag.ts';
import { useReturningFocus } from '../core/ui/useReturningFocus.ts';
import { useTexts } from '../translations/useTexts.ts';
import { MARKER_LIMITS } from './cableEnds.ts';
import { DuctLabel } from './DuctLabel.tsx';
import { useRecordFields } from './useRecordFields.ts';
import { useRezizMutation } from './useRezizMutation.ts';
import './editing.css';

interface Props {
  readonly projectId: string;
  readonly cable: Pick<CableConnection, 'id'>;
  readonly end: CableEnd;
}

/** Where one end of a cable lies, and its marker, marker problem and label. */
export function CableEndPanel({ projectId, cable, end }: Props) {
  const { t, locale } = useTexts();
  const write = useRezizMutation();
  const { fields, version, isEdited, change, startOver } = useRecordFields(
    {
      marker: formatReading(end.marker, locale),
      markerIssue: end.markerIssue ?? '',
      physicalLabelInstalled: end.physicalLabelInstalled,
    },
    end.version,
  );
  const marker = readDecimal(fields.marker, MARKER_LIMITS);
  const isStale = write.error instanceof ApiError && write.error.code === 'STALE_WRITE';
  const form = useRef<HTMLFormElement>(null);
  useReturningFocus(form, write.isPending);
  useDirtyFlag(useId(), isEdited);

  function save(event: FormEvent) {
    event.preventDefault();
    if (marker === 'invalid') return;
    const { markerIssue, physicalLabelInstalled } = fields;
    write.mutate(
      {
        path: apiPath`/projects/${projectId}/cables/${cable.id}/ends/${end.side}`,
        method: 'PATCH',
        body: { version, marker, markerIssue: markerIssue || null, physicalLabelInstalled },
      },
      { onSuccess: startOver },
    );
  }

  function takeCurrentValues() {
    startOver();
    write.reset();
  }

  return (
    <section className="panel">
      <h3>
        {t('reziz.end')} {end.side} · {end.endpoint.label}
      </h3>
      <p className="soft">{end.endpoint.address}</p>
      {(end.bundle || end.microduct) && (
        <p>
          {end.bundle?.designation} {end.microduct && <DuctLabel duct={end.microduct} />}
        </p>
      )}
      <form ref={form} className="stack" onSubmit={save} inert={write.isPending} aria-busy={write.isPending}>
        <DecimalField
          label={t('reziz.marker')}
          value={fields.marker}
          onChange={(typed) => change({ marker: typed })}
          limits={MARKER_LIMITS}
        />
        <label>
          {t('reziz.markerIssue')}
          <textarea
            maxLength={4000}
            value={fields.markerIssue}
            onChange={({ target }) => change({ markerIssue: target.value })}
          />
        </label>
        <label>
          <input
            type="checkbox"
            checked={fields.physicalLabelInstalled}
            onChange={({ target }) => change({ physicalLabelInstalled: target.checked })}
          />
          {t('cableLabelInstalled')}
        </label>
        <ErrorAlert error={write.error} />
        <div className="actions">
          <button type="submit" className="primary" disabled={write.isPending || marker === 'invalid'}>
            {t('save')}
          </button>
          {isStale && (
            <button type="button" onClick={takeCurrentValues}>
              {t('editing.reload')}
            </button>
          )}
        </div>
        {write.isSuccess && !isEdited && (
          <p role="status" className="done-note">
            {t('saved')}
          </p>
        )}
      </form>
    </section>
  );
}
