import type { ImportIssue } from '../../core/contracts/importModel.ts';
import { useTexts } from '../../translations/useTexts.ts';
import './validation.css';

/** Lists the errors that must be corrected before the project can be created. */
export function ImportErrors({ errors }: { readonly errors: readonly ImportIssue[] }) {
  const { t } = useTexts();
  if (errors.length === 0) return null;
  return (
    <section className="panel">
      <h2>{t('projectImport.validation.errorsHeading')}</h2>
      <ul className="rows import-issues">
        {errors.map(({ code, message }, at) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: issues have no unique id
          <li key={at}>
            <span>
              <code>{code}</code>: {message}
            </span>
          </li>
        ))}
      </ul>
    </section>
  );
}
