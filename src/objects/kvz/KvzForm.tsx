import { useId, useState } from 'react';
import { z } from 'zod';
import { apiPath } from '../../core/api/apiPath.ts';
import { hasBothOrNoCoordinates } from '../../core/contracts/fields.ts';
import { Kvz, type KvzInput, placeInput } from '../../core/contracts/kvz.ts';
import { type DecimalLimits, formatReading, readDecimal } from '../../core/display/decimals.ts';
import { DecimalField } from '../../core/ui/DecimalField.tsx';
import { useDirtyFlag } from '../../core/ui/useDirtyFlag.ts';
import { useValidatedForm } from '../../core/ui/useValidatedForm.ts';
import { RecordForm } from '../../editing/RecordForm.tsx';
import { type ProjectWrite, useProjectWrite } from '../../editing/useProjectWrite.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { kvzPath } from './kvzPath.ts';

const LATITUDE_LIMITS: DecimalLimits = { min: -90, max: 90 };
const LONGITUDE_LIMITS: DecimalLimits = { min: -180, max: 180 };

interface Props {
  readonly projectId: string;
  /** The one to change; without it the form creates one. */
  readonly kvz?: Kvz;
  readonly onSaved?: (kvzId: string) => void;
  /** Opens the form anew, with the cabinet as it is now. */
  readonly onReload?: () => void;
}

/** Number, address and position of a cabinet. */
export function KvzForm({ projectId, kvz, onSaved, onReload }: Props) {
  const { t, locale } = useTexts();
  // What the form began with, however often the cabinet is read meanwhile.
  const [version] = useState(kvz?.version);
  const write = useProjectWrite();
  const form = useValidatedForm(TypedKvz, {
    number: kvz?.number ?? '',
    address: kvz?.address ?? '',
    latitude: formatReading(kvz?.latitude, locale),
    longitude: formatReading(kvz?.longitude, locale),
  });
  const { latitude, longitude } = form.values;
  const isReadable =
    readDecimal(latitude, LATITUDE_LIMITS) !== 'invalid' &&
    readDecimal(longitude, LONGITUDE_LIMITS) !== 'invalid';
  const forgetInput = useDirtyFlag(useId(), form.isEdited);

  function save(input: KvzInput) {
    const request: ProjectWrite = kvz
      ? { path: kvzPath(kvz), method: 'PATCH', body: { ...input, version } }
      : { path: apiPath`/projects/${projectId}/kvz`, method: 'POST', body: input };
    write.mutate(request, {
      onSuccess(answer) {
        form.markSaved();
        forgetInput();
        onSaved?.(SavedKvz.parse(answer).id);
      },
    });
  }

  return (
    <RecordForm
      write={write}
      isEdited={form.isEdited}
      isInvalid={form.problem !== undefined}
      canSave={isReadable}
      onSubmit={form.submit(save)}
      onReload={onReload}
    >
      <label>
        {t('number')}
        <input {...form.bind('number')} required maxLength={100} autoComplete="off" />
      </label>
      <label>
        {t('address')}
        <input {...form.bind('address')} required maxLength={500} autoComplete="off" />
      </label>
      <DecimalField
        label={t('latitude')}
        value={latitude}
        onChange={(typed) => form.change('latitude', typed)}
        limits={LATITUDE_LIMITS}
      />
      <DecimalField
        label={t('longitude')}
        value={longitude}
        onChange={(typed) => form.change('longitude', typed)}
        limits={LONGITUDE_LIMITS}
      />
    </RecordForm>
  );
}

/** All that is needed of the server's answer. */
const SavedKvz = Kvz.pick({ id: true });

/** The form as it is typed. */
const TypedKvz = placeInput
  .extend({ latitude: coordinate(LATITUDE_LIMITS), longitude: coordinate(LONGITUDE_LIMITS) })
  .refine(hasBothOrNoCoordinates);

function coordinate(limits: DecimalLimits) {
  return z.string().transform((typed, { addIssue }) => {
    const value = readDecimal(typed, limits);
    if (value !== 'invalid') return value;
    addIssue('Unreadable');
    return z.NEVER;
  });
}
