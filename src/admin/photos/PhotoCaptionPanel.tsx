import { queryOptions, useQuery } from '@tanstack/react-query';
import type { z } from 'zod';
import { apiPath } from '../../core/api/apiPath.ts';
import { searchChange } from '../../core/api/findWritten.ts';
import { queryKeys } from '../../core/api/queryKeys.ts';
import { type ServerWrite, serverWrite } from '../../core/api/serverWrite.ts';
import type { Post } from '../../core/api/settleWrite.ts';
import { Version } from '../../core/contracts/fields.ts';
import { PhotoCaption, PhotoCaptionInput } from '../../core/contracts/photos.ts';
import { tryAnswer } from '../../core/contracts/readAnswer.ts';
import { QueryState } from '../../core/ui/QueryState.tsx';
import { TextField } from '../../core/ui/TextField.tsx';
import { useVersionedForm } from '../../editing/forms/useVersionedForm.ts';
import { VersionedForm } from '../../editing/forms/VersionedForm.tsx';
import { useServerWrite } from '../../editing/writing/useServerWrite.ts';
import { useOfflineData } from '../../offline/hooks/useOfflineData.ts';
import { useOfflineLayer } from '../../offline/hooks/useOfflineLayer.ts';
import type { OfflineLayer } from '../../offline/offlineTypes.ts';
import { useTexts } from '../../translations/useTexts.ts';

const CAPTION_TOGGLE_FIELDS = ['object', 'date', 'time', 'coordinates', 'accuracy'] as const;

/** The settings of the caption that is drawn into every photo taken in the field. */
export function PhotoCaptionPanel({ userId }: { readonly userId: string }) {
  const { t } = useTexts();
  const device = useOfflineLayer();
  const { localOnly } = useOfflineData();
  const settings = useQuery({ ...photoSettingsQuery(device, userId), enabled: !localOnly });
  return (
    <section className="panel">
      <h2>{t('photoCaption.title')}</h2>
      {settings.data && <CaptionForm userId={userId} caption={settings.data.caption} />}
      <QueryState query={settings} />
    </section>
  );
}

function photoSettingsQuery(device: Pick<OfflineLayer, 'fetchPhotoSettings'>, userId: string) {
  return queryOptions({
    queryKey: queryKeys.photoPolicy(userId),
    queryFn: () => device.fetchPhotoSettings(userId),
  });
}

interface Props {
  readonly userId: string;
  readonly caption: PhotoCaption;
}

function CaptionForm({ userId, caption: { revision, ...values } }: Props) {
  const { t } = useTexts();
  const device = useOfflineLayer();
  const write = useServerWrite('photoCaption', {
    send: sendCaption,
    onAnswer(answer) {
      const { data: caption } = tryAnswer(PhotoCaption, answer);
      // If this fails, the device receives the caption with the next preparation for offline work.
      if (caption) device.storeCaptionSettings(userId, caption).catch(() => undefined);
    },
  });
  const form = useVersionedForm({
    values,
    version: revision,
    contract: TypedCaption,
    keptAs: 'photo-caption',
    write,
    send(input, then) {
      const outcome = searchChange(photoSettingsQuery(device, userId), (settings) => settings.caption);
      const path = apiPath`/photos/caption`;
      write.mutate(serverWrite<TypedCaption>('PUT', path, input, outcome, { versionOf: path }), then);
    },
  });

  return (
    <VersionedForm form={form} canSave={form.isEdited}>
      <label>
        <input {...form.check('enabled')} />
        {t('photoCaption.enabled')}
      </label>
      <fieldset className="fields" disabled={!form.values.enabled}>
        <legend>{t('photoCaption.elements')}</legend>
        <TextField label={t('photoCaption.company')} {...form.text('company')} maxLength={80} />
        {CAPTION_TOGGLE_FIELDS.map((field) => (
          <label key={field}>
            <input {...form.check(field)} />
            {t(`photoCaption.${field}`)}
          </label>
        ))}
      </fieldset>
    </VersionedForm>
  );
}

const TypedCaption = PhotoCaptionInput.extend({ version: Version });
type TypedCaption = z.infer<typeof TypedCaption>;

/** The server calls the version of this record `revision`. */
function sendCaption({ body: { version, ...caption }, ...write }: ServerWrite, post: Post) {
  return post({ ...write, body: { ...caption, revision: version } });
}
