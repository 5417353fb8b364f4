import { useEffect, useState } from 'react';
import { profilePhotoTypes } from '#/api/iamRecords.ts';

interface OpenedPicture {
  file: File;
  /** Null when the file can't be used. */
  picture: HTMLImageElement | null;
}

/** Opens a chosen file as a picture; undefined while that takes, or when there is none. */
export function useOpenedPicture(file: File | null): HTMLImageElement | null | undefined {
  const [opened, setOpened] = useState<OpenedPicture>();

  useEffect(() => {
    if (!file) return;
    const picture = new Image();
    let wanted = true;
    const settle = (result: HTMLImageElement | null) => {
      if (wanted) setOpened({ file, picture: result });
    };
    if (profilePhotoTypes.includes(file.type)) {
      picture.src = URL.createObjectURL(file);
      picture.decode().then(
        () => settle(picture),
        () => settle(null),
      );
    } else settle(null);
    return () => {
      wanted = false;
      URL.revokeObjectURL(picture.src);
    };
  }, [file]);

  return file && opened?.file === file ? opened.picture : undefined;
}
