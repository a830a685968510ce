import { useMutation, useQuery, useQueryClient } from '@tanstack/react-query';
import { type FormEvent, useState } from 'react';
import { apiPath } from '../../core/api/apiPath.ts';
import { queryKeys } from '../../core/api/queryKeys.ts';
import { apiFetch } from '../../core/api/serverClient.ts';
import { PhotoCaption } from '../../core/contracts/photos.ts';
import { ErrorState } from '../../core/ui/ErrorState.tsx';
import { LoadingIndicator } from '../../core/ui/LoadingIndicator.tsx';
import { useOfflineData } from '../../offline/hooks/useOfflineData.ts';
import { useOfflineLayer } from '../../offline/hooks/useOfflineLayer.ts';
import { useTexts } from '../../translations/useTexts.ts';

const CAPTION_TOGGLE_FIELDS = ['object', 'date', 'time', 'coordinates', 'accuracy'] as const;

/** What stands in the band that is drawn into every photo taken in the field. */
export function PhotoCaptionPanel({ userId }: { readonly userId: string }) {
  const { t } = useTexts();
  const cache = useQueryClient();
  const device = useOfflineLayer();
  const { localOnly } = useOfflineData();
  const queryKey = queryKeys.photoPolicy(userId);
  const settings = useQuery({
    queryKey,
    queryFn: () => device.fetchPhotoSettings(userId),
    enabled: !localOnly,
  });
  const [edit, setEdit] = useState<PhotoCaption>();
  const saving = useMutation({
    mutationFn: saveCaption,
    async onSuccess(saved) {
      await cache.cancelQueries({ queryKey });
      cache.setQueryData<typeof settings.data>(
        queryKey,
        (current) => current && { ...current, caption: saved },
      );
      setEdit(undefined);
      // Where that fails, the device learns the caption with its next preparation.
      device.storeCaptionSettings(userId, saved).catch(() => undefined);
    },
  });
  const caption = edit ?? settings.data?.caption;

  function save(event: FormEvent) {
    event.preventDefault();
    if (edit) saving.mutate(edit);
  }

  function startAnew() {
    setEdit(undefined);
    saving.reset();
    void settings.refetch();
  }

  return (
    <section className="panel">
      <h2>{t('photoCaption.title')}</h2>
      {settings.isPending && <LoadingIndicator />}
      {settings.error && !caption && <ErrorState error={settings.error} onRetry={startAnew} />}
      {caption && (
        <form className="fields" onSubmit={save}>
          <label>
            <input
              type="checkbox"
              checked={caption.enabled}
              disabled={saving.isPending}
              onChange={({ target }) => setEdit({ ...caption, enabled: target.checked })}
            />
            {t('photoCaption.enabled')}
          </label>
          <fieldset className="fields" disabled={!caption.enabled || saving.isPending}>
            <legend>{t('photoCaption.elements')}</legend>
            <label>
              {t('photoCaption.company')}
              <input
                maxLength={80}
                value={caption.company}
                onChange={({ target }) => setEdit({ ...caption, company: target.value })}
              />
            </label>
            {CAPTION_TOGGLE_FIELDS.map((field) => (
              <label key={field}>
                <input
                  type="checkbox"
                  checked={caption[field]}
                  onChange={({ target }) => setEdit({ ...caption, [field]: target.checked })}
                />
                {t(`photoCaption.${field}`)}
              </label>
            ))}
          </fieldset>
          {saving.error && <ErrorState error={saving.error} onRetry={startAnew} />}
          {saving.isSuccess && !edit && (
            <p role="status" className="done-note">
              {t('saved')}
            </p>
          )}
          <div className="actions">
            <button type="submit" className="primary" disabled={!edit || saving.isPending}>
              {t('save')}
            </button>
          </div>
        </form>
      )}
    </section>
  );
}

async function saveCaption(caption: PhotoCaption): Promise<PhotoCaption> {
  const answer = await apiFetch(apiPath`/photos/caption`, { method: 'PUT', body: JSON.stringify(caption) });
  return PhotoCaption.parse(answer);
}
