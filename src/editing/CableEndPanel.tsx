/*
 * Draws one cable end as a panel with a form for its marker, marker problem and label.
 * `useRecordFields` holds what the user types, the marker is read from its text on each render,
 * and `save` sends all three fields in one PATCH together with the version that the hook returns.
 * `startOver` serves both a finished save and the form's reload.
 */
import { useId } from 'react';
import { apiPath } from '../core/api/apiPath.ts';
import type { User } from '../core/contracts/accounts.ts';
import type { CableConnection, CableEnd } from '../core/contracts/cables.ts';
import { formatReading, readDecimal } from '../core/display/decimals.ts';
import { ComingScreen } from '../core/ui/ComingScreen.tsx';
import { DecimalField } from '../core/ui/DecimalField.tsx';
import { useDirtyFlag } from '../core/ui/useDirtyFlag.ts';
import { useTexts } from '../translations/useTexts.ts';
import { MARKER_LIMITS } from './cableEnds.ts';
import { DuctLabel } from './DuctLabel.tsx';
import { RecordForm } from './RecordForm.tsx';
import { useRecordFields } from './useRecordFields.ts';
import { useRezizMutation } from './useRezizMutation.ts';

interface Props {
  readonly projectId: string;
  readonly cable: Pick<CableConnection, 'id'>;
  readonly end: CableEnd;
  readonly user: Pick<User, 'role'>;
}

/** Where one end of a cable lies, and its marker, marker problem and label. */
export function CableEndPanel({ projectId, cable, end, user }: Props) {
  const { t, locale } = useTexts();
  const write = useRezizMutation();
  // The marker is held as text in the user's number format, so that half-typed input can stay in
  // the field. A missing problem becomes '' because the textarea needs a string.
  const { fields, version, isEdited, change, startOver } = useRecordFields(
    {
      marker: formatReading(end.marker, locale),
      markerIssue: end.markerIssue ?? '',
      physicalLabelInstalled: end.physicalLabelInstalled,
    },
    end.version,
  );
  // Gives 'invalid' for text that breaks the limits, which turns off saving both in the form and
  // in `save`.
  const marker = readDecimal(fields.marker, MARKER_LIMITS);
  useDirtyFlag(useId(), isEdited);

  function save() {
    // Also narrows the type, so that the body below cannot carry the word 'invalid' as a marker.
    if (marker === 'invalid') return;
    // An emptied problem goes out as null, the reverse of the '' that the field was opened with.
    const { markerIssue, physicalLabelInstalled } = fields;
    // `startOver` runs only on success; after a failed save the typed values stay in the form.
    write.mutate(
      {
        path: apiPath`/projects/${projectId}/cables/${cable.id}/ends/${end.side}`,
        method: 'PATCH',
        body: { version, marker, markerIssue: markerIssue || null, physicalLabelInstalled },
      },
      { onSuccess: startOver },
    );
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
      <RecordForm
        write={write}
        isEdited={isEdited}
        canSave={marker !== 'invalid'}
        onSubmit={save}
        onReload={startOver}
      >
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
      </RecordForm>
      {user.role === 'ADMIN' && <ComingScreen title={t('reziz.bindDuct')} />}
    </section>
  );
}
