import { useTexts } from '../translations/useTexts.ts';
import type { PlanKindEntry } from './planKinds.ts';

interface Props extends Pick<PlanKindEntry<unknown>, 'errorTexts'> {
  /** Their codes. */
  readonly errors: readonly string[];
}

/** What the server says a draft still lacks. */
export function PlanErrors({ errorTexts, errors }: Props) {
  const { tFirst } = useTexts();
  if (errors.length === 0) return null;
  return (
    <ul>
      {errors.map((code) => (
        <li key={code}>{tFirst(errorTexts.map((place) => `${place}.${code}`)) ?? code}</li>
      ))}
    </ul>
  );
}
