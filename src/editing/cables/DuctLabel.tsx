import type { Microduct } from '../../core/contracts/bundles.ts';
import { formatReading } from '../../core/display/decimals.ts';
import { ColoredName } from '../../core/ui/ColoredName.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import { ductColor } from './ductColor.ts';

interface Props {
  readonly duct: Pick<Microduct, 'number' | 'identifier' | 'diameter'> & { readonly color: string };
}

export function DuctLabel({ duct }: Props) {
  const { tFirst, locale } = useTexts();
  const swatch = ductColor(duct.color);
  return (
    <ColoredName
      mark={swatch && <span className="cable-color-dot" style={{ backgroundColor: swatch }} aria-hidden />}
    >
      {duct.number} · {tFirst([`reziz.colors.${duct.color}`]) ?? duct.color}
      {duct.identifier && ` · ${duct.identifier}`} · {formatReading(duct.diameter, locale)}&nbsp;mm
    </ColoredName>
  );
}
