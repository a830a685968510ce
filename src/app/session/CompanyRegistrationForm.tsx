import type { UseMutationResult } from '@tanstack/react-query';
import { useId } from 'react';
import { CompanyRegistrationInput } from '../../core/contracts/accounts.ts';
import { useValidatedForm } from '../../core/ui/useValidatedForm.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { AuthErrorMessage } from './AuthErrorMessage.tsx';

const emptyForm = { companyName: '', adminName: '', login: '', email: '', password: '', confirmPassword: '' };

interface Props {
  readonly request: UseMutationResult<void, Error, CompanyRegistrationInput>;
}

export function CompanyRegistrationForm({ request }: Props) {
  const { t } = useTexts();
  const loginHintId = useId();
  const passwordHintId = useId();
  const form = useValidatedForm(CompanyRegistrationInput, emptyForm);
  return (
    <form noValidate onSubmit={form.submit((input) => request.mutate(input))}>
      <header>
        <p className="eyebrow">{t('companyAccounts.registerTag')}</p>
        <h1>{t('companyAccounts.registerHeading')}</h1>
        <p className="soft">{t('companyAccounts.registerIntro')}</p>
      </header>
      <label>
        {t('companyAccounts.companyName')}
        <input
          {...form.bind('companyName')}
          maxLength={200}
          autoComplete="organization"
          data-testid="register-company-name"
        />
      </label>
      <label>
        {t('companyAccounts.adminNameOptional')}
        <input
          {...form.bind('adminName')}
          maxLength={100}
          autoComplete="name"
          data-testid="register-admin-name"
        />
      </label>
      <label>
        {t('companyAccounts.adminLogin')}
        <input
          {...form.bind('login')}
          maxLength={100}
          autoComplete="username"
          autoCapitalize="none"
          spellCheck={false}
          aria-describedby={loginHintId}
          data-testid="register-login"
        />
      </label>
      <p id={loginHintId} className="hint">
        {t('companyAccounts.loginHint')}
      </p>
      <label>
        {t('email')}
        <input
          {...form.bind('email')}
          type="email"
          maxLength={254}
          autoComplete="email"
          data-testid="register-email"
        />
      </label>
      <label>
        {t('password')}
        <input
          {...form.bind('password')}
          type="password"
          autoComplete="new-password"
          aria-describedby={passwordHintId}
          data-testid="register-password"
        />
      </label>
      <p id={passwordHintId} className="hint">
        {t('companyAccounts.passwordMinHint')}
      </p>
      <label>
        {t('staff.confirm')}
        <input
          {...form.bind('confirmPassword')}
          type="password"
          autoComplete="new-password"
          data-testid="register-confirm-password"
        />
      </label>
      {form.problem && <p role="alert">{t(form.problem)}</p>}
      <AuthErrorMessage error={request.error} />
      <button type="submit" className="primary" disabled={request.isPending} data-testid="register-submit">
        {t(request.isPending ? 'saving' : 'companyAccounts.registerCompany')}
      </button>
      <p className="soft">{t('companyAccounts.employeeNote')}</p>
    </form>
  );
}
