import { DecimalField } from '../../core/ui/DecimalField.tsx';
import { TextField } from '../../core/ui/TextField.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import { clampRetention } from './cloudFields.ts';
import type { CloudForm } from './useCloudForm.ts';

const weekdays = [0, 1, 2, 3, 4, 5, 6] as const;
const retentionLimits = { min: 0, max: 52, places: 0 };

/** What is uploaded automatically, and when. */
export function ScheduleFields({ form }: { readonly form: CloudForm }) {
  const { t } = useTexts();
  const { backupRetentionCount } = form.values;
  return (
    <>
      <label className="cloud-wide">
        <input {...form.check('autoUploadPhotos')} />
        {t('cloudStorage.autoUploadPhotosLabel')}
      </label>
      <label className="cloud-wide">
        <input {...form.check('backupScheduleEnabled')} />
        {t('cloudStorage.backupScheduleLabel')}
      </label>
      <div className="cloud-when">
        <label>
          {t('cloudStorage.backupWeekdayLabel')}
          <select {...form.text('backupWeekday')}>
            {weekdays.map((weekday) => (
              <option key={weekday} value={weekday}>
                {t(`cloudStorage.weekdays.${weekday}`)}
              </option>
            ))}
          </select>
        </label>
        <TextField
          label={t('cloudStorage.backupTimeLabel')}
          type="time"
          {...form.text('backupTime')}
          onChange={({ target }) => {
            // Keeps the last time if the user clears the field.
            if (/^\d+:\d+/.test(target.value)) form.change({ backupTime: target.value.slice(0, 5) });
          }}
        />
        <TextField
          label={t('cloudStorage.backupTimezoneLabel')}
          autoComplete="off"
          spellCheck={false}
          {...form.text('backupTimezone')}
        />
      </div>
      <div className="cloud-wide">
        <DecimalField
          label={t('cloudStorage.backupRetentionLabel')}
          hint={t('cloudStorage.backupRetentionHint')}
          limits={retentionLimits}
          value={backupRetentionCount}
          onChange={(typed) => form.change({ backupRetentionCount: typed })}
          onLeave={() => form.change({ backupRetentionCount: clampRetention(backupRetentionCount) })}
        />
      </div>
    </>
  );
}
