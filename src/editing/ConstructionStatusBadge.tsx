import { useTexts } from '../translations/useTexts.ts';

/** How far the building of an object or project has come. */
export function ConstructionStatusBadge({ value }: { readonly value: string }) {
  const { tFirst } = useTexts();
  const style = value.toLowerCase();
  return (
    <span className={`badge construction-status ${style}`}>
      <span aria-hidden>●</span>
      {tFirst([`statuses.${value}`]) ?? value}
    </span>
  );
}
