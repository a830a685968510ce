import { useTexts } from '../../translations/useTexts.ts';
import { groupWarnings, type WarnedWork } from './groupWarnings.ts';

/** The warnings for one object. Renders nothing if there are none. */
export function CompactWorkWarnings({ work }: { readonly work: WarnedWork }) {
  const { t } = useTexts();
  const { blocking, others, cables } = groupWarnings(work);
  return (
    <>
      {blocking.length === 1 && <p className="work-warning">{blocking[0]}</p>}
      {blocking.length > 1 && (
        <div className="work-warning">
          <ul>
            {blocking.map((text) => (
              <li key={text}>{text}</li>
            ))}
          </ul>
        </div>
      )}
      {others.map((text) => (
        <small key={text}>{text}</small>
      ))}
      {cables.length > 0 && (
        <details className="fold">
          <summary>{t('compactWork.cables')}</summary>
          <ul className="cable-warnings">
            {cables.map((text) => (
              <li key={text}>{text}</li>
            ))}
          </ul>
        </details>
      )}
    </>
  );
}
