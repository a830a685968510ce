import { useId, useState } from 'react';
import { apiPath } from '../../core/api/apiPath.ts';
import { apiFetch } from '../../core/api/serverClient.ts';
import { EmployeeInput } from '../../core/contracts/accounts.ts';
import { ErrorAlert } from '../../core/ui/ErrorAlert.tsx';
import { useValidatedForm } from '../../core/ui/useValidatedForm.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { useAccountChange } from './useAccountChange.ts';

const emptyForm = { name: '', login: '', email: '', password: '' };

/** Creates an account with a temporary password, which the administrator hands over. */
export function EmployeeForm() {
  const { t } = useTexts();
  const loginHintId = useId();
  const passwordHintId = useId();
  const form = useValidatedForm(EmployeeInput, emptyForm);
  const [confirmation, setConfirmation] = useState('');
  const isConfirmed = confirmation === form.values.password;
  const creation = useAccountChange(createEmployee, () => {
    form.reset();
    setConfirmation('');
  });

  return (
    <form
      className="panel"
      noValidate
      onSubmit={form.submit((input) => isConfirmed && creation.mutate(input))}
    >
      <h2>{t('companyAccounts.createEmployeeTitle')}</h2>
      <p className="soft">{t('companyAccounts.autoAccessInfo')}</p>
      <label>
        {t('name')}
        <input {...form.bind('name')} maxLength={100} autoComplete="off" />
      </label>
      <label>
        {t('companyAccounts.loginLabel')}
        <input
          {...form.bind('login')}
          maxLength={100}
          autoComplete="off"
          autoCapitalize="none"
          spellCheck={false}
          aria-describedby={loginHintId}
        />
      </label>
      <p id={loginHintId} className="soft">
        {t('companyAccounts.loginHint')}
      </p>
      <label>
        {t('companyAccounts.emailOptional')}
        <input {...form.bind('email')} type="email" maxLength={254} autoComplete="off" />
      </label>
      <label>
        {t('password')}
        <input
          {...form.bind('password')}
          type="password"
          autoComplete="new-password"
          aria-describedby={passwordHintId}
        />
      </label>
      <p id={passwordHintId} className="soft">
        {t('passwordHint')}
      </p>
      <label>
        {t('staff.confirm')}
        <input
          type="password"
          autoComplete="new-password"
          value={confirmation}
          onChange={({ target }) => setConfirmation(target.value)}
        />
      </label>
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

function createEmployee(input: EmployeeInput): Promise<unknown> {
  return apiFetch(apiPath`/company/employees`, { method: 'POST', body: JSON.stringify(input) });
}
