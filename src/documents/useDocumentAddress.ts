import { useSearchParams } from 'react-router';

type Setting = 'tab' | 'page' | 'region' | 'entry';

/**
 * What the address says of a document page, and the way to change it: null takes a setting out, the others stay. `page`
 * is the PDF's, so unlike a list's it doesn't go back to 1.
 */
export function useDocumentAddress() {
  const [parameters, setParameters] = useSearchParams();
  const page = Number(parameters.get('page'));
  return {
    tab: parameters.get('tab') ?? 'viewer',
    page: Number.isSafeInteger(page) && page > 0 ? page : undefined,
    region: parameters.get('region') ?? undefined,
    entry: parameters.get('entry') ?? undefined,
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
