import type { CloudConfig } from '../../core/contracts/cloudStorage.ts';
import { CloudProvider } from '../../core/contracts/cloudStorage.ts';
import { SavingForm } from '../../core/ui/SavingForm.tsx';
import { TextField } from '../../core/ui/TextField.tsx';
import { UnknownOption } from '../../core/ui/UnknownOption.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import { readAuthMode } from './cloudFields.ts';
import { FolderPreview } from './FolderPreview.tsx';
import { ProviderFields } from './ProviderFields.tsx';
import type { CloudForm } from './useCloudForm.ts';

interface Props {
  readonly form: CloudForm;
  readonly config: CloudConfig;
}

export function ConnectionSection({ form, config }: Props) {
  const { t } = useTexts();
  const { provider, companyFolderName } = form.values;
  return (
    <section className="panel">
      <h2>{t('cloudStorage.providerSection')}</h2>
      <SavingForm
        isSaving={form.isSaving}
        onSubmit={form.submit}
        fields={
          <>
            <label className="cloud-wide">
              {t('cloudStorage.providerLabel')}
              <select
                {...form.text('provider')}
                onChange={({ target }) =>
                  form.change({ provider: target.value, enabled: target.value !== 'NONE' })
                }
              >
                {CloudProvider.options.map((option) => (
                  <option key={option} value={option}>
                    {t(`cloudStorage.providers.${option}`)}
                  </option>
                ))}
                <UnknownOption value={provider} known={CloudProvider.options} />
              </select>
            </label>
            <div className="cloud-wide">
              <TextField
                label={t('cloudStorage.companyFolderLabel')}
                placeholder={config.organizationName}
                autoComplete="off"
                maxLength={200}
                {...form.text('companyFolderName')}
              />
            </div>
            {provider !== 'NONE' && (
              <label className="cloud-wide">
                <input {...form.check('enabled')} />
                {t('cloudStorage.enabledLabel')}
              </label>
            )}
            {hasSavedCredentials(form, config) && (
              <p className="soft">{t('cloudStorage.credentialsSavedHint')}</p>
            )}
            <ProviderFields form={form} />
          </>
        }
      />
      <FolderPreview typedName={companyFolderName} organizationName={config.organizationName} />
    </section>
  );
}

/** Whether credentials are stored for the selected provider and its way to sign in. */
function hasSavedCredentials({ values }: CloudForm, config: CloudConfig): boolean {
  const { provider, hasCredentials } = config;
  if (!hasCredentials || values.provider !== provider) return false;
  if (provider === 'GOOGLE_DRIVE') return values.googleAuthMode === readAuthMode(config);
  return provider === 'ONEDRIVE' || provider === 'WEBDAV';
}
