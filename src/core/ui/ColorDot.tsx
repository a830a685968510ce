import { useTexts } from '../../translations/useTexts.ts';
import { cableColorStyle } from '../display/cableColors.ts';

interface Props {
  readonly color: string | null | undefined;
  readonly title?: string | undefined;
}

/** The colour of a cable or duct, shown beside its name. */
export function ColorDot({ color, title }: Props) {
  const style = cableColorStyle(color);
  if (!style) return <UnknownColorDot />;
  return (
    <span
      className="cable-color-dot"
      style={{ backgroundColor: style.hex, borderColor: style.border }}
      title={title}
      aria-hidden
    />
  );
}

/** Marks an unknown colour with a sign, since an empty ring would look like a white cable. */
export function UnknownColorDot() {
  const { t } = useTexts();
  return (
    <span className="cable-color-dot unknown-color" title={t('simplePlanning.unknownColor')} aria-hidden />
  );
}
