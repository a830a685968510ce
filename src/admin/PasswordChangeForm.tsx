import { apiPath } from '../core/api/apiPath.ts';
import { serverWrite } from '../core/api/serverWrite.ts';
import { PasswordChangeInput } from '../core/contracts/accounts.ts';
import { TextField } from '../core/ui/TextField.tsx';
import { useVersionedForm } from '../editing/forms/useVersionedForm.ts';
import { VersionedForm } from '../editing/forms/VersionedForm.tsx';
import { useTexts } from '../translations/useTexts.ts';
import { NewPasswordFields } from './NewPasswordFields.tsx';
import { usePasswordChange } from './usePasswordChange.ts';

const emptyForm = { currentPassword: '', newPassword: '', confirmPassword: '' };

/** `required` means that the user has a temporary password, and can do nothing else until it is changed. */
export function PasswordChangeForm({ required = false }: { readonly required?: boolean }) {
  const { t } = useTexts();
  const write = usePasswordChange();
  const form = useVersionedForm({
    values: emptyForm,
    version: 'none',
    contract: PasswordChangeInput,
    keptAs: undefined,
    write,
    send: (input, then) =>
      write.mutate(
        serverWrite<PasswordChangeInput>('POST', apiPath`/me/password`, input, 'repeatable'),
        then,
      ),
  });

  return (
    <section className="panel" data-testid="password-form-panel">
      {required ? <h1>{t('changePassword')}</h1> : <h2>{t('changePassword')}</h2>}
      {required && <p className="work-warning">{t('temporaryPasswordRequired')}</p>}
      <p className="soft">{t('companyAccounts.passwordSessionHint')}</p>
      <VersionedForm
        form={form}
        saveLabel={t('changePassword')}
        saveTestId="pw-submit"
        savedText={t('companyAccounts.passwordChanged')}
        savedTestId="pw-saved"
      >
        <TextField
          label={t('currentPassword')}
          {...form.text('currentPassword')}
          type="password"
          autoComplete="current-password"
          data-testid="pw-current"
        />
        <NewPasswordFields
          password={form.text('newPassword')}
          confirmation={form.text('confirmPassword')}
          hint={t('passwordHint')}
          isReplacement
          testIds={['pw-new', 'pw-confirm']}
        />
        {write.isSuccess && form.isEdited && (
          // A late success is also shown while the user is typing the next change, which needs the new password as
          // the current one.
          <p role="status" className="done-note">
            {t('companyAccounts.passwordChanged')}
          </p>
        )}
      </VersionedForm>
    </section>
  );
}
