import { TriangleAlert } from 'lucide-react';
import { useTexts } from '../../translations/useTexts.ts';

/** Shows the warnings about a trace, or about one of its paths. */
export function TraceWarnings({ codes }: { readonly codes: readonly string[] }) {
  const { tFirst } = useTexts();
  return codes.map((code) => (
    <p key={code} className="trace-warning">
      <TriangleAlert size={18} aria-hidden />
      {tFirst([`routeTrace.warnings.${code}`]) ?? code}
    </p>
  ));
}
