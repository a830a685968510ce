import type { ImportIssue } from '../../core/contracts/importModel.ts';
import { useTexts } from '../../translations/useTexts.ts';
import './validation.css';

/** What has to be mended before a project can be created. */
export function ImportErrors({ errors }: { readonly errors: readonly ImportIssue[] }) {
  const { t } = useTexts();
  if (errors.length === 0) return null;
  return (
    <section className="panel">
      <h2>{t('projectImport.validation.errorsHeading')}</h2>
      <ul className="rows import-issues">
        {errors.map(({ code, message }, at) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: nothing else tells two findings apart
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
