/** Apart from the other rules for names: a raw text keeps the main window's script from being plain, quickly read ASCII. */
export const FORBIDDEN_BOOK_FOLDER_MESSAGE = String.raw`文件名不能包含下列任何字符: \ / : * ? # " <> |`
