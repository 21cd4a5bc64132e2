export const FORBIDDEN_BOOK_FOLDER_MESSAGE = String.raw`文件名不能包含下列任何字符: \ / : * ? # " <> |`
