/** The worker's word for a picture that is missing on the page being drawn, since it is too large or broken. */
export const PICTURE_LEFT_OUT = 'PICTURE_LEFT_OUT';
