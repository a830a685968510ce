import { useState } from 'react';
import {
  type DecimalLimits,
  formatReading,
  readDecimal,
  type TypedNumber,
} from '../../core/display/decimals.ts';
import { DecimalField } from '../../core/ui/DecimalField.tsx';
import { useTexts } from '../../translations/useTexts.ts';

interface Props {
  readonly label: string;
  readonly value: unknown;
  readonly limits: DecimalLimits;
  readonly onChange: (value: TypedNumber) => void;
  readonly clamps?: boolean;
  readonly required?: boolean;
  readonly isInvalid?: boolean;
}

/**
 * For forms whose values contain numbers instead of text. Keeps the text as typed, as long as it still stands for
 * the value.
 */
export function NumberField({ value, limits, onChange, ...attributes }: Props) {
  const { locale } = useTexts();
  const [typed, setTyped] = useState('');
  const stored = value === 'invalid' ? '' : formatReading(String(value ?? ''), locale);
  return (
    <DecimalField
      {...attributes}
      limits={limits}
      value={readDecimal(typed, limits) === (value ?? null) ? typed : stored}
      onChange={(text) => {
        setTyped(text);
        onChange(readDecimal(text, limits));
      }}
    />
  );
}
