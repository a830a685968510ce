import { useSearchParams } from 'react-router';

type Setting = 'tab' | 'page' | 'region' | 'entry';

/**
 * Reads and changes the query parameters of a document's page. `change` removes a parameter if its value is null,
 * and keeps those that it isn't given. `page` is a page of the PDF and not of a list, so other changes don't reset
 * it.
 */
export function useDocumentAddress() {
  const [parameters, setParameters] = useSearchParams();
  const page = Number(parameters.get('page'));
  return {
    tab: parameters.get('tab') || 'viewer',
    page: Number.isSafeInteger(page) && page > 0 ? page : undefined,
    region: parameters.get('region') || undefined,
    entry: parameters.get('entry') || undefined,
    change(settings: Partial<Readonly<Record<Setting, string | number | null>>>) {
      setParameters(
        (current) => {
          const next = new URLSearchParams(current);
          for (const [name, value] of Object.entries(settings)) {
            if (value === null) next.delete(name);
            else next.set(name, String(value));
          }
          return next;
        },
        { replace: true, preventScrollReset: true },
      );
    },
  };
}
