import type { UseMutationResult } from '@tanstack/react-query';
import { CompanyRegistrationInput } from '../../core/contracts/accounts.ts';
import { TextField } from '../../core/ui/TextField.tsx';
import { useValidatedForm } from '../../core/ui/useValidatedForm.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { AuthErrorMessage } from './AuthErrorMessage.tsx';

const emptyForm = { companyName: '', adminName: '', login: '', email: '', password: '', confirmPassword: '' };

interface Props {
  readonly request: UseMutationResult<void, Error, CompanyRegistrationInput>;
}

export function CompanyRegistrationForm({ request }: Props) {
  const { t } = useTexts();
  const form = useValidatedForm(CompanyRegistrationInput, emptyForm);
  return (
    <form noValidate onSubmit={form.submit((input) => request.mutate(input))}>
      <header>
        <p className="eyebrow">{t('companyAccounts.registerTag')}</p>
        <h1>{t('companyAccounts.registerHeading')}</h1>
        <p className="soft">{t('companyAccounts.registerIntro')}</p>
      </header>
      <TextField
        label={t('companyAccounts.companyName')}
        {...form.bind('companyName')}
        maxLength={200}
        autoComplete="organization"
        data-testid="register-company-name"
      />
      <TextField
        label={t('companyAccounts.adminNameOptional')}
        {...form.bind('adminName')}
        maxLength={100}
        autoComplete="name"
        data-testid="register-admin-name"
      />
      <TextField
        label={t('companyAccounts.adminLogin')}
        hint={t('companyAccounts.loginHint')}
        {...form.bind('login')}
        maxLength={100}
        autoComplete="username"
        autoCapitalize="none"
        spellCheck={false}
        data-testid="register-login"
      />
      <TextField
        label={t('email')}
        {...form.bind('email')}
        type="email"
        maxLength={254}
        autoComplete="email"
        data-testid="register-email"
      />
      <TextField
        label={t('password')}
        hint={t('companyAccounts.passwordMinHint')}
        {...form.bind('password')}
        type="password"
        autoComplete="new-password"
        data-testid="register-password"
      />
      <TextField
        label={t('staff.confirm')}
        {...form.bind('confirmPassword')}
        type="password"
        autoComplete="new-password"
        data-testid="register-confirm-password"
      />
      {form.problem && <p role="alert">{t(form.problem)}</p>}
      <AuthErrorMessage error={request.error} />
      <button type="submit" className="primary" disabled={request.isPending} data-testid="register-submit">
        {t(request.isPending ? 'saving' : 'companyAccounts.registerCompany')}
      </button>
      <p className="soft">{t('companyAccounts.employeeNote')}</p>
    </form>
  );
}
