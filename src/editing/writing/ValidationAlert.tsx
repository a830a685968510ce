import { Fragment, type ReactNode } from 'react';
import type { TextKey } from '../../translations/translate.ts';
import { useTexts } from '../../translations/useTexts.ts';

interface Props {
  readonly invalid: boolean;
  /** These replace the general text that the input must be checked. */
  readonly texts?: readonly TextKey[] | undefined;
  /** The result of the last attempt. Hidden while the input is invalid, since it doesn't refer to this input. */
  readonly children?: ReactNode;
}

/** Shows above the button of a form what prevents it from being sent. */
export function ValidationAlert({ invalid, texts = ['validation'], children }: Props) {
  const { t } = useTexts();
  if (!invalid) return children;
  return (
    <p role="alert">
      {texts.map((text, index) => (
        <Fragment key={text}>
          {index > 0 && <br />}
          {t(text)}
        </Fragment>
      ))}
    </p>
  );
}
