import { useState } from 'react';
import { apiPath } from '../../core/api/apiPath.ts';
import { serverWrite } from '../../core/api/serverWrite.ts';
import { EmployeeInput } from '../../core/contracts/accounts.ts';
import { ErrorAlert } from '../../core/ui/ErrorAlert.tsx';
import { TextField } from '../../core/ui/TextField.tsx';
import { useValidatedForm } from '../../core/ui/useValidatedForm.ts';
import { useServerWrite } from '../../editing/useServerWrite.ts';
import { useTexts } from '../../translations/useTexts.ts';

const emptyForm = { name: '', login: '', email: '', password: '' };

/** Creates an account with a temporary password, which the administrator hands over. */
export function EmployeeForm() {
  const { t } = useTexts();
  const form = useValidatedForm(EmployeeInput, emptyForm);
  const [confirmation, setConfirmation] = useState('');
  const isConfirmed = confirmation === form.values.password;
  const creation = useServerWrite('account');

  function create(input: EmployeeInput) {
    if (!isConfirmed) return;
    creation.mutate(serverWrite<EmployeeInput>('POST', apiPath`/company/employees`, input), {
      onSuccess() {
        form.reset();
        setConfirmation('');
      },
    });
  }

  return (
    <form className="panel" noValidate onSubmit={form.submit(create)}>
      <h2>{t('companyAccounts.createEmployeeTitle')}</h2>
      <p className="soft">{t('companyAccounts.autoAccessInfo')}</p>
      <TextField label={t('name')} {...form.bind('name')} maxLength={100} autoComplete="off" />
      <TextField
        label={t('companyAccounts.loginLabel')}
        hint={t('companyAccounts.loginHint')}
        {...form.bind('login')}
        maxLength={100}
        autoComplete="off"
        autoCapitalize="none"
        spellCheck={false}
      />
      <TextField
        label={t('companyAccounts.emailOptional')}
        {...form.bind('email')}
        type="email"
        maxLength={254}
        autoComplete="off"
      />
      <TextField
        label={t('password')}
        hint={t('passwordHint')}
        {...form.bind('password')}
        type="password"
        autoComplete="new-password"
      />
      <TextField
        label={t('staff.confirm')}
        type="password"
        autoComplete="new-password"
        value={confirmation}
        onChange={({ target }) => setConfirmation(target.value)}
      />
      {confirmation !== '' && !isConfirmed && <p role="alert">{t('errors.PASSWORDS_DO_NOT_MATCH')}</p>}
      {form.problem && <p role="alert">{t(form.problem)}</p>}
      <ErrorAlert error={creation.error} />
      {creation.isSuccess && (
        <p role="status" className="done-note">
          {t('userCreated')}
        </p>
      )}
      <div className="actions">
        <button
          type="submit"
          className="primary"
          disabled={creation.isPending || confirmation === '' || !isConfirmed}
        >
          {t(creation.isPending ? 'saving' : 'companyAccounts.createEmployeeButton')}
        </button>
      </div>
    </form>
  );
}
